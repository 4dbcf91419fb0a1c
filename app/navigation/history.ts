import {Navigation} from './service';

/** If a step through the history coincides with another one, the browser drops it without an event. */
const STEP_TIMEOUT_MS = 2000;

/**
 * Goes back or forward by a number of history entries. `history.go` could leave the app: if a reload coincides with a
 * new entry, the browser is one entry behind of what it reports. Going to a certain entry only fails if that is the
 * current one. The list of entries has only those of the app.
 */
function goBy(steps: number, onAlreadyThere: () => void): void {
    const {navigation} = globalThis;
    if (!navigation) {
        history.go(steps);
        return;
    }
    const target = navigation.entries()[(navigation.currentEntry?.index ?? 0) + steps];
    if (!target) {
        onAlreadyThere();
        return;
    }
    navigation.traverseTo(target.key).committed?.catch(({name}: DOMException) => {
        if (name === 'InvalidStateError') {
            onAlreadyThere();
        }
    });
}

/**
 * Keeps one history entry for each step that Back can take inside the app, so that the phone's Back closes one screen
 * and leaves the app only from the first one. An entry only stores its depth, as `Navigation` knows the open screens.
 * Returns a function that stops this.
 */
export function syncHistory(): () => void {
    // After a reload, Firefox would scroll the new page's lists to where the old ones were.
    history.scrollRestoration = 'manual';
    // After a reload, the history still has the entries from before.
    let depth: number = history.state?.depth ?? 0;
    let pendingStep: ReturnType<typeof setTimeout> | undefined;
    let isHandlingBack = false;
    /**
     * The entries that the user's Back has left since the last touch. They are used again, because browsers skip new
     * ones that are made without a touch: Back would leave the app. Before the first touch, the app itself also leaves
     * entries: after a reload, it starts before the screens have added their Back handlers.
     */
    let forwardEntries = 0;

    const sync = () => {
        if (pendingStep || isHandlingBack) {
            return;
        }
        const steps = Navigation.backSteps() - depth;
        if (steps < 0 || (steps > 0 && steps <= forwardEntries)) {
            depth += steps;
            // After a touch, new entries are better: a step forward that the browser drops would count as the user's Back.
            if (steps > 0 || !navigator.userActivation.hasBeenActive) {
                forwardEntries -= steps;
            }
            pendingStep = setTimeout(onPopState, STEP_TIMEOUT_MS);
            goBy(steps, () => {
                history.replaceState({depth}, '');
                forwardEntries = 0;
                onPopState();
            });
            return;
        }
        // Until the page is touched, Back leaves it for an earlier page, whatever entries it makes. Safari also skips
        // those entries after a touch, so they have to wait for it.
        const hasEarlierPage = history.length > depth + 1;
        if (hasEarlierPage && !navigator.userActivation.hasBeenActive) {
            return;
        }
        for (let step = 0; step < steps; step += 1) {
            depth += 1;
            forwardEntries = 0;
            history.pushState({depth}, '');
        }
    };

    const onPopState = () => {
        clearTimeout(pendingStep);
        pendingStep = undefined;
        if (!history.state) {
            // The icon of the installed app has added an entry. `sync` uses it for the next step, or leaves it.
            history.replaceState({depth: depth + 1}, '');
        }
        // The user went back by the difference between the expected depth and the actual one, or forward if it is negative.
        const actualDepth: number = history.state.depth;
        const userSteps = depth - actualDepth;
        depth = actualDepth;
        forwardEntries = Math.max(0, forwardEntries + userSteps);
        isHandlingBack = true;
        for (let step = 0; step < userSteps; step += 1) {
            Navigation.back({isFromBrowser: true});
        }
        // Wait until the screens have rendered, as they may remove their Back handlers.
        queueMicrotask(() => {
            isHandlingBack = false;
            sync();
        });
    };

    const onTouch = () => {
        forwardEntries = 0;
        sync();
    };
    const unsubscribe = Navigation.subscribe(sync);
    addEventListener('popstate', onPopState);
    addEventListener('pointerup', onTouch, true);
    addEventListener('keydown', onTouch, true);
    history.replaceState({depth}, '');
    sync();
    return () => {
        unsubscribe();
        removeEventListener('popstate', onPopState);
        removeEventListener('pointerup', onTouch, true);
        removeEventListener('keydown', onTouch, true);
        clearTimeout(pendingStep);
    };
}
