import type {Store} from 'redux';
import {type Action, type BatchedAction, isBatch} from './actions';
import type {GlobalState} from './state';

type BareStore = Store<GlobalState, Action | BatchedAction>;

/** Milliseconds without further news, about as long as the screen takes for one picture. */
const PAUSE = 16;
/** The longest that news can wait while others follow. A flood of them is over by then, and each picture delays it. */
const PATIENCE = 1000;

/**
 * Subscribers hear at once of what the user does. Of what arrives by itself they hear after a moment, so that a hundred
 * events are one update for them, and one picture.
 */
export function gatherNews(store: BareStore): BareStore {
    const listeners = new Map<object, () => void>();
    let told = store.getState();
    let timer: ReturnType<typeof setTimeout> | undefined;
    let firstNews = 0;
    let lastNews = 0;
    let canWait = false;

    function tell() {
        clearTimeout(timer);
        timer = undefined;
        if (told !== store.getState()) {
            told = store.getState();
            for (const listener of [...listeners.values()]) {
                listener();
            }
        }
    }

    function tellAfterPause() {
        const now = performance.now();
        if (now - lastNews < PAUSE && now - firstNews < PATIENCE) {
            timer = setTimeout(tellAfterPause, PAUSE);
        } else {
            tell();
        }
    }

    store.subscribe(() => {
        if (told === store.getState()) {
            return;
        }
        if (!canWait) {
            tell();
            return;
        }
        lastNews = performance.now();
        if (timer === undefined) {
            firstNews = lastNews;
            timer = setTimeout(tellAfterPause, PAUSE);
        }
    });
    return {
        ...store,
        dispatch(action) {
            canWait = isBatch(action) && action.meta.canWait === true;
            return store.dispatch(action);
        },
        subscribe(listener) {
            const subscription = {};
            listeners.set(subscription, listener);
            return () => {
                listeners.delete(subscription);
            };
        },
    };
}
