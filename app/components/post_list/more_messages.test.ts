/*
 * Tests when MoreMessages shows its button, which count it gives, and when it scrolls or resets
 * the unread count. `open` creates a button whose callbacks write to a log; a test then reports
 * rows in view or passes changed input, and compares the log. Items run from newest to oldest, so
 * "above" means a higher index. Since `takeLog` also empties the log, each comparison covers only
 * the steps since the one before.
 */
import {afterEach, beforeEach, expect, it, vi} from 'vitest';
import {CANCEL_TIMER_DELAY, MoreMessages, type MoreMessagesInput} from './more_messages';

// With fake timers, time passes only when a test advances it, so a delayed hide cannot slip in
// between two steps.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Twelve new messages, the line above them, and three older messages. */
const items = [...Array.from({length: 12}, (_, index) => `new${index}`), 'start-of-new-messages', 'a', 'b', 'c'];
/**
 * The index of the line in `items`. It equals the number of new messages, which take the indexes 0
 * to 11.
 */
const LINE = 12;

function open(change: Partial<MoreMessagesInput> = {}) {
    const log: string[] = [];
    let input: MoreMessagesInput = {
        channelId: 'c',
        items,
        newMessageLineIndex: LINE,
        unreadCount: 12,
        isManuallyUnread: false,
        isLive: true,
        isLoading: false,
        hasDeepLink: false,
        ...change,
    };
    const button = new MoreMessages(input, {
        scrollToLine: () => log.push('scroll'),
        render: ({isVisible, count, isInitialMessage}) =>
            log.push(isVisible ? `${count} ${isInitialMessage ? 'new' : 'more new'}` : 'hidden'),
        resetUnreadCount: () => log.push('reset'),
    });
    return {
        button,
        // Both ends are included: `view(0, 5)` reports the six newest rows.
        view: (first: number, last: number) =>
            button.setRowsInView(
                items.slice(first, last + 1).map((item, position) => ({item, index: first + position})),
            ),
        // Changes add up: each update is merged into the latest input, so a test names only the
        // fields that differ.
        update: (next: Partial<MoreMessagesInput>) => {
            input = {...input, ...next};
            button.update(input);
        },
        /** Returns the log since the last call. */
        takeLog: () => log.splice(0),
    };
}

it('shows the number of new messages above, scrolls to them, and hides once they were in view', () => {
    const {button, view, takeLog} = open();
    view(0, 5);
    expect(takeLog()).toEqual(['12 new']);
    // The second press comes while the first scroll is still under way and has no effect, so
    // `scroll` is logged once.
    button.press();
    button.press();
    expect(takeLog()).toEqual(['scroll']);
    view(4, LINE);
    expect(takeLog()).toEqual(['hidden']);
    view(0, 5);
    expect(takeLog()).toEqual([]);
});

it('shows even if only one new message is above the view, and an own one is below it', () => {
    // The newest message is the user's own.
    const {view, takeLog} = open({unreadCount: LINE - 1});
    // Rows 0 to 10 are in view, which leaves only `new11` above. The button still gives the full
    // unread count of 11, not the one message that is out of view.
    view(0, LINE - 2);
    expect(takeLog()).toEqual(['11 new']);
});

it('scrolls to a nearby line once, when the channel opens', () => {
    const {view, update, takeLog} = open();
    view(0, LINE - 1);
    expect(takeLog()).toEqual(['scroll']);
    // One more message moves the line to 13. The next view again ends right before the line, as
    // the first one did, but the one automatic scroll is used up.
    update({newMessageLineIndex: LINE + 1, unreadCount: 13});
    view(0, LINE);
    expect(takeLog()).not.toContain('scroll');
});

it('does not scroll away from messages that the user sees arriving', () => {
    // The channel opens without new messages: the list has no line, and the index is 0.
    const {view, update, takeLog} = open({items: ['a', 'b', 'c'], newMessageLineIndex: 0, unreadCount: 0});
    view(0, 2);
    update({items, newMessageLineIndex: LINE});
    // The same view makes the button scroll in the test above. Here it is not the first view since
    // the channel opened.
    view(0, LINE - 1);
    expect(takeLog()).toEqual([]);
});

it('stays hidden when messages arrive below those that the user has seen', () => {
    const {view, update, takeLog} = open();
    view(0, LINE - 1);
    takeLog();
    // Twenty newer messages move the line from 12 to 32, far above the view, although the user has
    // already seen all twelve messages next to it.
    update({
        newMessageLineIndex: LINE + 20,
        items: [...Array.from({length: 20}, (_, index) => `later${index}`), ...items],
    });
    view(0, 5);
    expect(takeLog()).toEqual([]);
});

it('stays hidden when messages arrive below the view', () => {
    const {button, update, takeLog} = open({items: ['a', 'b', 'c'], newMessageLineIndex: 0, unreadCount: 0});
    // Only `b` is in view, so the user has scrolled up from `a`, the newest. The row is passed
    // directly because `view` takes its rows from `items`, where index 1 is `new1`.
    button.setRowsInView([{item: 'b', index: 1}]);
    update({items, newMessageLineIndex: LINE, unreadCount: 12});
    expect(takeLog()).toEqual([]);
});

it('shows how many messages are left after a stopped scroll, and can be pressed again', () => {
    const {button, view, takeLog} = open();
    view(0, 5);
    button.press();
    button.handleScrollStopped(7);
    view(2, 8);
    // Logs `scroll` again because the stop ended the first scroll. Without it, a second press is
    // ignored.
    button.press();
    expect(takeLog()).toEqual(['12 new', 'scroll', '4 more new', 'scroll']);
});

it('stays visible while an indicator bar or loading posts move the list', () => {
    const {button, view, update, takeLog} = open({unreadCount: 20});
    view(0, 5);
    button.hasIndicatorBar = true;
    // Rows 3 to 14 include the line at 12, so the button is due to hide. First the bar and then
    // the loading hold this back, and `hidden` is logged only when a full delay has passed after
    // both.
    view(3, 14);
    vi.advanceTimersByTime(CANCEL_TIMER_DELAY * 2);
    button.hasIndicatorBar = false;
    update({isLoading: true});
    vi.advanceTimersByTime(CANCEL_TIMER_DELAY);
    expect(takeLog()).toEqual(['20 new']);
    update({isLoading: false});
    vi.advanceTimersByTime(CANCEL_TIMER_DELAY);
    expect(takeLog()).toEqual(['hidden']);
});

it.each<[string, Partial<MoreMessagesInput>, string[]]>([
    ['the user marks the channel as unread', {isManuallyUnread: true}, ['hidden']],
    ['all messages are read', {unreadCount: 0}, ['hidden']],
    ['another channel opens', {channelId: 'd'}, ['hidden']],
    ['another message is counted', {unreadCount: 13}, ['13 new']],
])('when %s', (_, change, expected) => {
    const {view, update, takeLog} = open();
    view(0, 5);
    // Drops the `12 new` from opening, so that only the effect of the change is compared.
    takeLog();
    update(change);
    expect(takeLog()).toEqual(expected);
});

it('shows again after it was closed only if new messages arrive', () => {
    const {button, view, update, takeLog} = open();
    view(0, 5);
    button.cancel();
    view(1, 6);
    update({unreadCount: 0});
    takeLog();
    // The line at 3 lies within the rows 1 to 6 that are in view, so these three messages don't
    // bring the button back.
    update({newMessageLineIndex: 3, unreadCount: 3});
    expect(takeLog()).toEqual(['hidden']);
    // Now the line at 13 is above the view. The expected 17 is the rise from 3 to 20.
    update({newMessageLineIndex: LINE + 1, unreadCount: 20});
    expect(takeLog()).toEqual(['17 more new']);
});

it('counts the messages to which the user returns, once it is known how many are in view', () => {
    const {button, view, update, takeLog} = open({items: ['a', 'b', 'c'], newMessageLineIndex: 0, unreadCount: 0});
    button.setRowsInView(['a', 'b', 'c'].map((item, index) => ({item, index})));
    // `slice(2)` leaves out the two newest, so ten new messages arrive first and two more with the
    // next update. Neither shows the button, because the last reported rows are still those from
    // before.
    update({items: items.slice(2), newMessageLineIndex: LINE - 2, unreadCount: 10});
    update({items, newMessageLineIndex: LINE, unreadCount: 12});
    expect(takeLog()).toEqual([]);
    view(0, 1);
    expect(takeLog()).toEqual(['12 new']);
});

it.each([
    ['has read everything', [[0, LINE]], ['reset']],
    [
        'has read everything, and then scrolled up',
        [
            [0, LINE],
            [6, LINE],
        ],
        ['reset'],
    ],
    ['has not seen the first new messages', [[0, 5]], []],
    ['has not seen the newest messages', [[6, LINE]], []],
] as const)('resets the number when another screen opens only if the user %s', (_, views, expected) => {
    const {view, update, takeLog} = open();
    // Rows from earlier views still count as seen. In the second case the last view, 6 to 12,
    // lacks the newest messages, but the first one had them. The same view on its own, in the last
    // case, resets nothing.
    for (const [first, last] of views) {
        view(first, last);
    }
    takeLog();
    update({isLive: false});
    expect(takeLog()).toEqual(expected);
});

it('adds up messages that arrive in several parts', () => {
    const {view, update, takeLog} = open();
    view(0, 5);
    const more = Array.from({length: 30}, (_, index) => `more${index}`);
    // Thirty messages in front move the line from 12 to 42, and the count rises by the same
    // number.
    update({items: [...more, ...items], newMessageLineIndex: LINE + 30, unreadCount: 42});
    expect(takeLog()).toEqual(['12 new', '42 new']);
    // They are listed before they are counted.
    const last = Array.from({length: 10}, (_, index) => `last${index}`);
    const listed = {items: [...last, ...more, ...items], newMessageLineIndex: LINE + 40};
    update({...listed, unreadCount: 42});
    update({...listed, unreadCount: 52});
    // Only the last entry is compared, so the test leaves open what is shown while ten messages
    // are listed but not counted.
    expect(takeLog().at(-1)).toBe('52 new');
});

it('stays hidden while a deep link is pending', () => {
    const {view, takeLog} = open({hasDeepLink: true});
    // Without the deep link, this view logs `12 new`.
    view(0, 5);
    expect(takeLog()).toEqual(['hidden']);
});
