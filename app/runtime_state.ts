/** Values that are kept in memory until the page is closed. `Navigation` knows which screens are open. */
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

export const RuntimeState = new Runtime();
