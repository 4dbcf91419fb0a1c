class Runtime {
    appStarted = false;
    appStartedFromPushNotification = false;
    deviceToken: string | null = null;
    currentServerUrl: string | null = null;

    getStartFromNotification(): boolean {
        return this.appStartedFromPushNotification;
    }

    setStartFromNotification(flag: boolean): void {
        this.appStartedFromPushNotification = flag;
    }
}

/** Data that is lost when the page is closed: how the app was started, the device's push token and the server's URL. */
export const RuntimeState = new Runtime();
