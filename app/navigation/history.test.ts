/*
 * Checks that the browser's history follows the open screens, and that Back and Forward act on
 * them. A stub takes the place of the browser's history, with fake timers for its delays. Each
 * test changes screens through `Navigation` or moves through the stub, waits with `settled` where
 * steps are asynchronous, and compares the current entry with the number of steps that Back should
 * have.
 */
import {afterEach, beforeEach, expect, it, vi} from 'vitest';
import {syncHistory} from './history';
import type {ScreenId} from './screens';
import {Navigation} from './service';

/** A browser history with asynchronous steps, as in browsers. It has a page from before the app. */
function stubHistory() {
    // `null` is the state of an entry that the app hasn't written to. `undefined` means that there
    // is no entry.
    let entries: unknown[] = [null];
    let at = 0;
    const listeners = new Map<string, () => void>();
    const userActivation = {hasBeenActive: true};
    vi.stubGlobal('navigator', {userActivation});
    // The target is worked out when the timer fires, so two quick calls from entry 2 end at entry
    // 0. A step beyond either end is ignored, without an event.
    const go = (way: number) => {
        setTimeout(() => {
            if (entries[at + way] !== undefined) {
                at += way;
                listeners.get('popstate')?.();
            }
        }, 10);
    };
    const pushState = (state: unknown) => {
        // As in browsers, a new entry replaces all those ahead of the current one.
        entries = [...entries.slice(0, at + 1), state];
        at += 1;
    };
    vi.stubGlobal('addEventListener', (event: string, listener: () => void) => {
        // Keeps one listener per event. A second `syncHistory` therefore replaces the listeners of
        // the first, though removing them does nothing here.
        listeners.set(event, listener);
    });
    vi.stubGlobal('removeEventListener', () => {});
    vi.stubGlobal('history', {
        get state() {
            return entries[at];
        },
        get length() {
            // Counts the page from before the app, which `entries` leaves out.
            return entries.length + 1;
        },
        go,
        pushState,
        replaceState: (state: unknown) => {
            entries[at] = state;
        },
    });
    return {
        back: () => go(-1),
        forward: () => go(1),
        // Acts like a navigation by the browser itself: an entry without state appears, and
        // `popstate` is fired at once.
        pressIcon() {
            pushState(null);
            listeners.get('popstate')?.();
        },
        entry: () => at,
        userActivation,
        touch() {
            userActivation.hasBeenActive = true;
            listeners.get('pointerup')?.();
        },
    };
}

/**
 * Far longer than the 10 ms of a step, so that steps which follow from other steps are done, too.
 * The asynchronous variant also lets promises run in between.
 */
const settled = () => vi.advanceTimersByTimeAsync(2000);
const push = (name: ScreenId) => Navigation.push({name});
const open = () =>
    Navigation.getState()
        .layers.flatMap(({screens}) => screens)
        .map(({name}) => name)
        .join('>');

let browser: ReturnType<typeof stubHistory>;
let stop: () => void;

// The stub must be in place before `syncHistory` adds its listeners. The new root removes the
// screens that the test before has left in the shared `Navigation`.
beforeEach(() => {
    vi.useFakeTimers();
    browser = stubHistory();
    Navigation.setRoot({name: 'Channel'});
    stop = syncHistory();
});

// Stops while the stubbed globals still exist.
afterEach(() => {
    stop();
    vi.useRealTimers();
    vi.unstubAllGlobals();
});

const back = () => browser.back();
const close = () => Navigation.pop('About');

// Each case starts with Channel>Settings>About, at entry 2. The expected text also gives the
// expected entry: "Channel>Settings" has two names, so the browser must be at entry 1.
it.each<[string, Array<() => void>, string]>([
    ['Back takes one step', [back], 'Channel>Settings'],
    ['a fast double Back takes two', [back, back], 'Channel'],
    ['Forward opens nothing', [close, () => browser.forward()], 'Channel>Settings'],
    ['a screen is closed and another opened at once', [close, () => push('Search')], 'Channel>Settings>Search'],
    ['Back is pressed just after a screen was closed', [close, back], 'Channel'],
    ['Back is pressed just before a screen is closed', [back, close], 'Channel'],
    ['the icon of the installed app adds no step', [() => browser.pressIcon()], 'Channel>Settings>About'],
    ['a new root leaves no steps behind', [() => Navigation.setRoot({name: 'SelectServer'})], 'SelectServer'],
])('%s', async (_name, events, expected) => {
    push('Settings');
    push('About');
    // The events follow each other without waiting, so a later one comes while the history step of
    // an earlier one may still be pending.
    for (const event of events) {
        event();
    }
    await settled();
    expect(open()).toBe(expected);
    expect(browser.entry()).toBe(expected.split('>').length - 1);
});

// Stopping leaves the browser at entry 2, as after a reload, while the app has only its root
// again. The handler then needs an entry to go back from, although the user hasn't touched the
// page since.
it('goes back to the first entry when the app starts again, and uses the next one for a late handler', async () => {
    push('Settings');
    push('About');
    stop();
    Navigation.setRoot({name: 'Channel'});
    browser.userActivation.hasBeenActive = false;
    stop = syncHistory();
    await settled();
    expect(browser.entry()).toBe(0);
    Navigation.handleBack(vi.fn(), Navigation.getState().layers[0]?.key);
    await settled();
    expect(browser.entry()).toBe(1);
});

it('adds entries for open screens at the first touch, as Safari skips older ones', () => {
    browser.userActivation.hasBeenActive = false;
    push('Settings');
    push('About');
    expect(browser.entry()).toBe(0);
    // Both entries are there right after the touch, without waiting for a timer.
    browser.touch();
    expect(browser.entry()).toBe(2);
});

it('uses the same entry again for a handler that returns before the next touch, as browsers skip new ones', async () => {
    const layer = Navigation.getState().layers[0]?.key;
    // The handler removes itself when Back is pressed. It can refer to `removeHandler` because it
    // runs only after the assignment.
    const removeHandler = Navigation.handleBack(() => removeHandler(), layer);
    browser.back();
    await settled();
    expect(browser.entry()).toBe(0);
    // Spied on only now, since the first handler may well have added its entry with `pushState`.
    // The second must reach entry 1 by going forward to the one that is left.
    const pushState = vi.spyOn(history, 'pushState');
    Navigation.handleBack(vi.fn(), layer);
    await settled();
    expect(browser.entry()).toBe(1);
    expect(pushState).not.toHaveBeenCalled();
});

// Back moves the browser to entry 0, but as the handler stays, it is brought to entry 1 again.
// Otherwise the second Back would find no entry to leave, and the handler would be called just
// once.
it('lets a screen handle Back until it removes its handler', async () => {
    const handle = vi.fn();
    const removeHandler = Navigation.handleBack(handle, Navigation.getState().layers[0]?.key);
    browser.back();
    await settled();
    browser.back();
    await settled();
    expect(handle).toHaveBeenCalledTimes(2);
    expect(browser.entry()).toBe(1);
    removeHandler();
    await settled();
    expect(browser.entry()).toBe(0);
});
