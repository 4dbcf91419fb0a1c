import {Push} from '../push/push';
import {Db} from './db';
import {Hub} from './hub';
import {randomId} from './ids';
import type {App} from './integrations/apps';
import type {CallMedia} from './media/call_media';

/** One running chat server: what it knows, who listens, and the time it goes by. Every route and rule is given it. */
export class Chat {
    readonly db = new Db();
    readonly hub: Hub;
    readonly push = new Push(() => this.db.config.SiteURL ?? '');
    readonly apps: App[] = [];
    /** The media of the running calls, by channel. */
    readonly callMedia = new Map<string, Promise<CallMedia>>();

    constructor(
        readonly clock: () => number = Date.now,
        readonly newId: () => string = randomId,
    ) {
        this.hub = new Hub(this);
    }

    private lastTime = 0;

    /** The present time, never the same twice, so that records changed in one millisecond still have an order. */
    now(): number {
        this.lastTime = Math.max(this.clock(), this.lastTime + 1);
        return this.lastTime;
    }
}
