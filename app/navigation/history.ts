import {Navigation} from './service';

/** A browser drops a step through its history when another one comes at the same moment, and tells nobody. */
const PATIENCE = 2000;

/**
 * Goes so many entries through the history. When a reload crosses with a new entry, the browser stands one entry lower
 * than it tells the page, and a way counted from there would lead out of the app. So the entry is named, and the only
 * one that can't be found is the one where the browser stands.
 */
function travel(way: number, onAlreadyThere: () => void): void {
    const {navigation} = globalThis;
    const target = navigation?.entries()[(navigation.currentEntry?.index ?? 0) + way];
    if (!navigation || !target) {
        history.go(way);
        return;
    }
    navigation.traverseTo(target.key).committed?.catch(({name}: DOMException) => {
        if (name === 'InvalidStateError') {
            onAlreadyThere();
        }
    });
}

/**
 * Gives the browser's history one entry for each step that Back can take inside the app, so that the phone's Back goes
 * one step back and leaves the app only from the first screen. An entry says how deep it lies and nothing else: what
 * is open is the app's to know.
 */
export function followHistory(): () => void {
    // After a reload the entries of the last run are still there.
    let entry: number = history.state?.depth ?? 0;
    let underWay: ReturnType<typeof setTimeout> | undefined;
    let answering = false;

    /** `ahead` entries were left by the user's last Back and can be walked again. */
    const follow = (ahead = 0) => {
        if (underWay || answering) {
            return;
        }
        const way = Navigation.backSteps() - entry;
        if (way < 0 || (way > 0 && way <= ahead)) {
            entry += way;
            underWay = setTimeout(arrive, PATIENCE);
            travel(way, () => {
                history.replaceState({depth: entry}, '');
                arrive();
            });
            return;
        }
        for (let step = 0; step < way; step += 1) {
            entry += 1;
            history.pushState({depth: entry}, '');
        }
    };

    const arrive = () => {
        clearTimeout(underWay);
        underWay = undefined;
        // Whatever lies between where the app wanted to be and where it is, the user has gone back. An entry that is
        // not the app's own, such as a link within the page makes, counts as the last one.
        const reached: number = history.state?.depth ?? entry;
        const gone = Math.max(0, entry - reached);
        entry = reached;
        answering = true;
        for (let step = 0; step < gone; step += 1) {
            Navigation.back();
        }
        // A screen that answered may have taken its handler back by the time it has drawn itself again.
        queueMicrotask(() => {
            answering = false;
            follow(gone);
        });
    };

    const unsubscribe = Navigation.subscribe(() => follow());
    addEventListener('popstate', arrive);
    history.replaceState({depth: entry}, '');
    follow();
    return () => {
        unsubscribe();
        removeEventListener('popstate', arrive);
        clearTimeout(underWay);
    };
}
