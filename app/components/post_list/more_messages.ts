import {messageCount} from '@/model/posts/list_items';

/** A row in view: how many items of the list are newer. */
export interface ViewedRow {
    item: string;
    index: number;
}

/** What the button depends on. */
export interface MoreMessagesInput {
    channelId: string;
    /** The newest first. */
    items: readonly string[];
    /** Where the line above the new messages stands; 0 when there is none. */
    newMessageLineIndex: number;
    unreadCount: number;
    isManuallyUnread: boolean;
    isLoading: boolean;
    hasDeepLink: boolean;
}

export interface Look {
    isShown: boolean;
    count: number;
    /** None of the new messages has been seen yet. */
    isInitialMessage: boolean;
}

interface Means {
    scrollToLine: () => void;
    draw: (look: Look) => void;
}

export const CANCEL_TIMER_DELAY = 400;

const HIDDEN: Look = {isShown: false, count: 0, isInitialMessage: false};

/**
 * Decides when a button leads to new messages above those in view, and what it says. It goes once they have been seen,
 * and comes back only when there is something new again.
 */
export class MoreMessages {
    hasIndicatorBar = false;
    private look = HIDDEN;
    private isCancelled = false;
    private isPressed = false;
    /** The list goes to the line by itself once, when the channel opens: later it stays where the user is. */
    private mayGoToLine = true;
    private rows: readonly ViewedRow[] = [];
    /** How far the list came when it did not reach the line. */
    private scrollEnd?: number;
    private timer?: ReturnType<typeof setTimeout>;

    constructor(
        private around: MoreMessagesInput,
        private readonly means: Means,
    ) {}

    press(): void {
        if (!this.isPressed) {
            this.isPressed = true;
            this.means.scrollToLine();
        }
    }

    cancel(): void {
        this.stop();
        this.isCancelled = true;
        this.hide();
    }

    /** The list goes away, or there is nothing to wait for. */
    stop(): void {
        clearTimeout(this.timer);
        this.timer = undefined;
    }

    endScroll(index: number): void {
        this.isPressed = false;
        this.scrollEnd = index;
    }

    /** Takes the rows in view, the newest first. */
    view(rows: readonly ViewedRow[]): void {
        this.rows = rows;
        const {newMessageLineIndex: line, unreadCount} = this.around;
        const [first, last] = [rows.at(0), rows.at(-1)];
        if (line <= 0 || !first || !last || this.isCancelled) {
            return;
        }
        if (first.index === 0 && last.index + 1 >= line) {
            if (this.mayGoToLine) {
                this.mayGoToLine = false;
                this.means.scrollToLine();
            }
            this.cancel();
        } else if (last.index >= line) {
            if (unreadCount <= this.countRead(last.index)) {
                this.cancel();
            } else {
                this.startTimer();
            }
        } else if (this.scrollEnd !== undefined && last.index >= this.scrollEnd) {
            this.showUnread(this.countRead(this.scrollEnd));
            this.scrollEnd = undefined;
        } else if (!this.look.count) {
            this.showUnread(0);
        }
    }

    update(next: MoreMessagesInput): void {
        const previous = this.around;
        this.around = next;
        if (next.channelId !== previous.channelId) {
            this.reset();
            return;
        }
        if (next.isManuallyUnread && !previous.isManuallyUnread) {
            this.cancel();
            return;
        }
        const {newMessageLineIndex: line} = previous;
        if (next.newMessageLineIndex !== line) {
            this.isPressed = false;
            this.revive();
            this.showUnread(line > 0 ? this.countRead(line) : 0);
        }
        if (next.unreadCount > 0 && !previous.unreadCount) {
            this.revive();
            this.view(this.rows);
        } else if (!next.unreadCount && previous.unreadCount > 0) {
            this.hide();
        }
    }

    private reset(): void {
        this.revive();
        this.isPressed = false;
        this.mayGoToLine = true;
        this.scrollEnd = undefined;
        this.rows = [];
        this.draw(HIDDEN);
    }

    private revive(): void {
        this.stop();
        this.isCancelled = false;
    }

    /** The messages are in view: the button goes in a moment, and not while something moves the list. */
    private startTimer(): void {
        this.timer ??= setTimeout(() => {
            this.timer = undefined;
            if (this.hasIndicatorBar || this.around.isLoading) {
                this.startTimer();
            } else {
                this.cancel();
            }
        }, CANCEL_TIMER_DELAY);
    }

    /** How many messages lie between the newest and a place in the list. */
    private countRead(index: number): number {
        return messageCount(this.around.items.slice(0, index + 1));
    }

    private showUnread(read: number): void {
        const {unreadCount, hasDeepLink} = this.around;
        const count = unreadCount - read;
        if (count > 0) {
            const isShown = this.look.isShown || !(hasDeepLink || this.isCancelled);
            this.draw({isShown, count, isInitialMessage: read === 0});
        }
    }

    private hide(): void {
        if (this.look.isShown) {
            this.draw({...this.look, isShown: false});
        }
    }

    private draw(look: Look): void {
        this.look = look;
        this.means.draw(look);
    }
}
