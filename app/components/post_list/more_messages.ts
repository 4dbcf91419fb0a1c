import {messageCount} from '@/model/posts/list_items';

/** A row in view. The index counts from the newest item. */
export interface ViewedRow {
    item: string;
    index: number;
}

/** The state of the list and its channel that the button depends on. */
export interface MoreMessagesInput {
    channelId: string;
    /** The newest first. */
    items: readonly string[];
    /** The index of the line above the new messages; 0 when there is none. */
    newMessageLineIndex: number;
    unreadCount: number;
    isManuallyUnread: boolean;
    /** Whether messages are shown as soon as they arrive: no other screen covers the list, and the app is connected. */
    isLive: boolean;
    isLoading: boolean;
    hasDeepLink: boolean;
}

export interface ButtonState {
    isVisible: boolean;
    count: number;
    /** Whether none of the new messages was in view yet. */
    isInitialMessage: boolean;
}

interface Callbacks {
    /** After a press, the focus follows, as the button disappears. */
    scrollToLine: (movesFocus?: boolean) => void;
    render: (state: ButtonState) => void;
    resetUnreadCount: (channelId: string) => void;
}

/** The time in milliseconds until the button hides after the line above the new messages came into view. */
export const CANCEL_TIMER_DELAY = 400;

const HIDDEN: ButtonState = {isVisible: false, count: 0, isInitialMessage: false};

/**
 * Decides when the button to new messages above the view is visible, and which count it shows. The button hides once
 * the messages were in view, and shows again only when new messages arrive. If the line above them is in view when the
 * channel opens, the list scrolls to it without a press.
 */
export class MoreMessages {
    /** Whether a bar is visible, which delays hiding the button. */
    hasIndicatorBar = false;
    private state = HIDDEN;
    private isCancelled = false;
    private isPressed = false;
    /** All new messages were in view. Later ones arrive below them. */
    private isSeen = false;
    /** The newest message was in view, too. The user may have scrolled up again. */
    private isAllSeen = false;
    /** The list scrolls to a nearby line without a press only once, when the channel opens or the user returns to it. */
    private mayScrollToLine = true;
    private rows: readonly ViewedRow[] = [];
    /** The index of the oldest row in view when the user stopped the scroll to the line. */
    private stoppedAt?: number;
    private timer?: ReturnType<typeof setTimeout>;

    constructor(
        private input: MoreMessagesInput,
        private readonly callbacks: Callbacks,
    ) {}

    /** Scrolls to the line above the new messages, but only once until the user stops that or the line moves. */
    press(): void {
        if (!this.isPressed) {
            this.isPressed = true;
            this.callbacks.scrollToLine(true);
        }
    }

    /** Hides the button until new messages arrive. */
    cancel(): void {
        this.stopTimer();
        this.isCancelled = true;
        this.isAllSeen ||= this.isAtEnd();
        this.hide();
    }

    /** Call it when the button is unmounted. */
    stopTimer(): void {
        clearTimeout(this.timer);
        this.timer = undefined;
    }

    /** Call it with the index of the oldest row in view when the user stops the scroll to the line. */
    handleScrollStopped(index: number): void {
        this.isPressed = false;
        this.stoppedAt = index;
    }

    /** Shows, updates or hides the button for the rows in view, the newest first. */
    setRowsInView(rows: readonly ViewedRow[]): void {
        this.rows = rows;
        this.isAllSeen ||= this.isCancelled && this.isAtEnd();
        const {newMessageLineIndex: line, unreadCount} = this.input;
        const [first, last] = [rows.at(0), rows.at(-1)];
        if (line <= 0 || !first || !last || this.isCancelled) {
            return;
        }
        this.isSeen ||= last.index + 1 >= line && unreadCount <= this.countMessages(line);
        if (first.index === 0 && last.index + 1 >= line) {
            // Nothing is unread if the user sees the messages arrive. The list follows them then.
            if (this.mayScrollToLine && unreadCount > 0) {
                this.mayScrollToLine = false;
                this.callbacks.scrollToLine();
            }
            this.cancel();
        } else if (last.index >= line) {
            if (unreadCount <= this.countMessages(last.index)) {
                this.cancel();
            } else {
                this.startTimer();
            }
        } else if (this.stoppedAt !== undefined && last.index >= this.stoppedAt) {
            this.showUnread(this.countMessages(this.stoppedAt));
            this.stoppedAt = undefined;
        } else if (!this.state.count && last.index + 1 < line) {
            // The unread count can't tell whether one is above the view, as it lacks the user's own messages below the line.
            this.showUnread(0);
        }
    }

    /**
     * Call it when the app is hidden or disconnected, or another screen covers the list. If the user has seen everything,
     * the next messages get a line and a number of their own.
     */
    pause(): void {
        if (this.isAllSeen || (this.isAtEnd() && !this.state.isVisible)) {
            this.callbacks.resetUnreadCount(this.input.channelId);
        }
    }

    /** Call it after each change of the list or the channel. */
    update(next: MoreMessagesInput): void {
        const previous = this.input;
        this.input = next;
        if (next.channelId !== previous.channelId) {
            this.reset();
            return;
        }
        if (this.rows[0]?.index) {
            // Away from its newest end, the list keeps its rows in view when messages arrive below them.
            this.rows = this.rows.map(({item}) => ({item, index: next.items.indexOf(item)}));
        }
        if (next.isManuallyUnread && !previous.isManuallyUnread) {
            this.cancel();
            return;
        }
        if (previous.isLive && !next.isLive) {
            this.pause();
        }
        if (next.unreadCount > 0 && !previous.unreadCount) {
            // The user returns to messages that arrived meanwhile, as if the channel had just opened.
            const {rows} = this;
            this.reset();
            // At its newest end, the list shows other rows now, and reports them soon.
            if (rows.every(({item, index}) => item === next.items[index])) {
                this.setRowsInView(rows);
            }
            return;
        }
        if (next.unreadCount > previous.unreadCount) {
            this.isSeen = false;
            this.isAllSeen = false;
        }
        const {newMessageLineIndex: line} = previous;
        if (next.newMessageLineIndex !== line) {
            this.isPressed = false;
            this.reactivate();
            // The user may have seen some messages below the line arrive. The unread count lacks these.
            const below = messageCount(previous.items.slice(0, line));
            // On a slow line, missed messages arrive in several parts. The visible button has counted the earlier ones.
            this.showArrived(this.state.isVisible ? previous.unreadCount - this.state.count : below);
        } else if (this.state.isVisible && next.unreadCount > previous.unreadCount) {
            // The messages were listed before they were counted.
            this.showUnread(previous.unreadCount - this.state.count);
        }
        if (!next.unreadCount && previous.unreadCount > 0) {
            this.hide();
        }
    }

    private reset(): void {
        this.reactivate();
        this.isPressed = false;
        this.isSeen = false;
        this.mayScrollToLine = true;
        this.stoppedAt = undefined;
        this.rows = [];
        if (this.state !== HIDDEN) {
            this.render(HIDDEN);
        }
    }

    private reactivate(): void {
        this.stopTimer();
        this.isCancelled = false;
        this.isAllSeen = false;
    }

    private isAtEnd(): boolean {
        return this.rows[0]?.index === 0;
    }

    /** Hides the button after a delay, which is extended while an indicator bar or loading posts move the list. */
    private startTimer(): void {
        this.timer ??= setTimeout(() => {
            this.timer = undefined;
            if (this.hasIndicatorBar || this.input.isLoading) {
                this.startTimer();
            } else {
                this.cancel();
            }
        }, CANCEL_TIMER_DELAY);
    }

    /** Counts the messages from the newest to the one at the index. */
    private countMessages(index: number): number {
        return messageCount(this.input.items.slice(0, index + 1));
    }

    /** Shows the button if unread messages are above the view. The newest `seen` messages don't count as unread. */
    private showArrived(seen: number): void {
        const oldestInView = this.rows.at(-1);
        if (oldestInView && this.input.unreadCount - seen > this.countMessages(oldestInView.index)) {
            this.showUnread(seen);
        }
    }

    private showUnread(seen: number): void {
        const {unreadCount, hasDeepLink} = this.input;
        const count = unreadCount - seen;
        if (count > 0 && !this.isSeen) {
            const isVisible = this.state.isVisible || !(hasDeepLink || this.isCancelled);
            this.render({isVisible, count, isInitialMessage: seen === 0});
        }
    }

    private hide(): void {
        if (this.state.isVisible) {
            this.render({...this.state, isVisible: false});
        }
    }

    private render(state: ButtonState): void {
        this.state = state;
        this.callbacks.render(state);
    }
}
