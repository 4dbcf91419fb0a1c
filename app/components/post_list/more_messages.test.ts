import {afterEach, beforeEach, expect, it, vi} from 'vitest';
import {CANCEL_TIMER_DELAY, MoreMessages, type MoreMessagesInput} from './more_messages';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Twelve new messages, the line above them, and older ones. */
const items = [...Array.from({length: 12}, (_, index) => `new${index}`), 'start-of-new-messages', 'a', 'b', 'c'];
const LINE = 12;

function open(change: Partial<MoreMessagesInput> = {}) {
    const log: string[] = [];
    let around: MoreMessagesInput = {
        channelId: 'c',
        items,
        newMessageLineIndex: LINE,
        unreadCount: 12,
        isManuallyUnread: false,
        isLoading: false,
        hasDeepLink: false,
        ...change,
    };
    const button = new MoreMessages(around, {
        scrollToLine: () => log.push('scroll'),
        draw: ({isShown, count, isInitialMessage}) =>
            log.push(isShown ? `${count} ${isInitialMessage ? 'new' : 'more new'}` : 'hidden'),
    });
    return {
        button,
        view: (first: number, last: number) =>
            button.view(items.slice(first, last + 1).map((item, position) => ({item, index: first + position}))),
        update: (next: Partial<MoreMessagesInput>) => {
            around = {...around, ...next};
            button.update(around);
        },
        /** What was done since it was last asked. */
        done: () => log.splice(0),
    };
}

it('counts the new messages above, leads there, and goes once they were in view', () => {
    const {button, view, done} = open();
    view(0, 5);
    expect(done()).toEqual(['12 new']);
    button.press();
    button.press();
    expect(done()).toEqual(['scroll']);
    view(4, LINE);
    expect(done()).toEqual(['hidden']);
    view(0, 5);
    expect(done()).toEqual([]);
});

it('goes to a line that is near when the channel opens, and never again', () => {
    const {view, update, done} = open();
    view(0, LINE - 1);
    expect(done()).toEqual(['scroll']);
    update({newMessageLineIndex: LINE + 1, unreadCount: 13});
    view(0, LINE);
    expect(done()).not.toContain('scroll');
});

it('says how many are left when the list did not reach the line, and can be pressed again', () => {
    const {button, view, done} = open();
    view(0, 5);
    button.press();
    button.endScroll(7);
    view(2, 8);
    button.press();
    expect(done()).toEqual(['12 new', 'scroll', '4 more new', 'scroll']);
});

it('waits while the list is being moved by what loads or shows above it', () => {
    const {button, view, update, done} = open({unreadCount: 20});
    view(0, 5);
    button.hasIndicatorBar = true;
    view(3, 14);
    vi.advanceTimersByTime(CANCEL_TIMER_DELAY * 2);
    button.hasIndicatorBar = false;
    update({isLoading: true});
    vi.advanceTimersByTime(CANCEL_TIMER_DELAY);
    expect(done()).toEqual(['20 new']);
    update({isLoading: false});
    vi.advanceTimersByTime(CANCEL_TIMER_DELAY);
    expect(done()).toEqual(['hidden']);
});

it.each<[string, Partial<MoreMessagesInput>, string[]]>([
    ['the channel is marked unread by hand', {isManuallyUnread: true}, ['hidden']],
    ['all is read', {unreadCount: 0}, ['hidden']],
    ['another channel opens', {channelId: 'd'}, ['hidden']],
    ['a message arrives', {unreadCount: 13}, []],
])('when %s', (_, change, expected) => {
    const {view, update, done} = open();
    view(0, 5);
    done();
    update(change);
    expect(done()).toEqual(expected);
});

it('comes back after it was closed only when there is something new', () => {
    const {button, view, update, done} = open();
    view(0, 5);
    button.cancel();
    view(1, 6);
    update({unreadCount: 0});
    done();
    update({unreadCount: 3});
    expect(done()).toEqual([]);
    update({newMessageLineIndex: LINE + 1, unreadCount: 20});
    expect(done()).toEqual(['8 more new']);
});

it('stays away while a link is still to be followed', () => {
    const {view, done} = open({hasDeepLink: true});
    view(0, 5);
    expect(done()).toEqual(['hidden']);
});
