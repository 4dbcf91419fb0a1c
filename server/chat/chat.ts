import {Push} from '../push/push';
import {Db} from './db';
import {Hub} from './hub';
import {randomId} from './ids';
import type {App} from './integrations/apps';
import type {CallMedia} from './media/call_media';

/** The state of one chat server: its data, connections and clock. Routes and rules get it as their first argument. */
export class Chat {
    readonly db = new Db();
    readonly hub: Hub;
    readonly push = new Push(() => this.db.config.SiteURL ?? '');
    readonly apps: App[] = [];
    /** The media of the running calls, by channel. */
    readonly callMedia = new Map<string, Promise<CallMedia>>();
    /** The address to which browsers send the media of calls, if this machine doesn't know it. */
    callAddress?: string;

    constructor(
        readonly clock: () => number = Date.now,
        readonly newId: () => string = randomId,
    ) {
        this.hub = new Hub(this);
    }

    private lastTime = 0;

    /**
     * Returns the current time, but never the same twice. So records that change in the same millisecond have an order.
     */
    now(): number {
        this.lastTime = Math.max(this.clock(), this.lastTime + 1);
        return this.lastTime;
    }
}
