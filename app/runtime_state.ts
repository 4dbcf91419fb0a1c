/** The list with the id once, in front. */
const toFront = (ids: string[], id: string) => [id, ...ids.filter(other => other !== id)];

/** The list without the first entry of the id. */
function withoutFirst(ids: string[], id: string): string[] {
    const index = ids.indexOf(id);
    return index < 0 ? ids : ids.toSpliced(index, 1);
}

/** What lasts as long as the program and no longer. Stacks have their top first. */
class Runtime {
    /** Every component that has appeared since the root was set, the latest first. */
    allNavigationComponentIds: string[] = [];
    appStarted = false;
    appStartedFromPushNotification = false;
    deviceToken: string | null = null;
    currentServerUrl: string | null = null;
    navigationComponentIdStack: string[] = [];
    navigationModalStack: string[] = [];

    getNavigationTopComponentId(): string | undefined {
        return this.navigationComponentIdStack[0];
    }

    addNavigationComponentId(id: string): void {
        this.addToNavigationComponentIdStack(id);
        this.addToAllNavigationComponentIds(id);
    }

    addToNavigationComponentIdStack(id: string): void {
        this.navigationComponentIdStack = toFront(this.navigationComponentIdStack, id);
    }

    addToAllNavigationComponentIds(id: string): void {
        if (!this.allNavigationComponentIds.includes(id)) {
            this.allNavigationComponentIds = [id, ...this.allNavigationComponentIds];
        }
    }

    removeNavigationComponentId(id: string): void {
        this.navigationComponentIdStack = withoutFirst(this.navigationComponentIdStack, id);
    }

    clearNavigationComponents(): void {
        this.navigationComponentIdStack = [];
        this.allNavigationComponentIds = [];
        this.clearNavigationModals();
    }

    addNavigationModal(id: string): void {
        this.navigationModalStack = [id, ...this.navigationModalStack];
    }

    removeNavigationModal(id: string): void {
        this.navigationModalStack = withoutFirst(this.navigationModalStack, id);
    }

    clearNavigationModals(): void {
        this.navigationModalStack = [];
    }

    hasModalsOpened(): boolean {
        return this.navigationModalStack.length > 0;
    }

    getStartFromNotification(): boolean {
        return this.appStartedFromPushNotification;
    }

    setStartFromNotification(flag: boolean): void {
        this.appStartedFromPushNotification = flag;
    }
}

export const RuntimeState = new Runtime();
