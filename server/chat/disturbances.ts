/*
 * Matches incoming calls against a list of registered routes and runs the callbacks of those that
 * fit before the real handler. A callback can delay the call, throw, or return a `Response` that
 * replaces the answer. Entries leave the list when their count is used up, or by `release` and
 * `end`.
 */
import {createMiddleware} from 'hono/factory';
import type {Env} from './http';

interface Disturbance {
    route: string;
    /** How many calls it still meets. */
    times: number;
    /** Can answer in the server's place. */
    meet: () => unknown;
}

/** Whether a call is one of a route such as "GET /channels/:id/posts". */
function isCallOf(route: string, call: string): boolean {
    // The first part holds the method, so "GET /channels/:id/posts" fits "GET /channels/a1/posts",
    // but neither a POST nor a longer path.
    const expected = route.split('/');
    const actual = call.split('/');
    return expected.length === actual.length && expected.every((part, i) => part.startsWith(':') || part === actual[i]);
}

/** Calls that wait or fail because a test wants them to. */
export class Disturbances {
    private list: Disturbance[] = [];
    private readonly releases = new Map<string, () => void>();

    readonly middleware = createMiddleware<Env>(async (c, next) => {
        const call = `${c.req.method} ${c.req.path.replace('/api/v4', '')}`;
        const met = this.list.filter(({route}) => isCallOf(route, call));
        for (const disturbance of met) {
            // Counted before the first `await`, so that a parallel call can't use the same turn
            // again.
            disturbance.times--;
        }
        this.list = this.list.filter(({times}) => times > 0);
        for (const {meet} of met) {
            const answer = await meet();
            if (answer instanceof Response) {
                return answer;
            }
        }
        return next();
    });

    add(route: string, times: number, meet: () => unknown): void {
        this.list.push({route, times, meet});
    }

    hold(route: string): void {
        // The promise's callback runs at once, so `release` finds the function as soon as `hold`
        // returns.
        const released = new Promise<void>(resolve => this.releases.set(route, resolve));
        this.add(route, Number.POSITIVE_INFINITY, () => released);
    }

    release(route: string): void {
        this.releases.get(route)?.();
        this.list = this.list.filter(disturbance => disturbance.route !== route);
    }

    end(): void {
        // Emptying the list alone would leave calls that already wait hanging.
        for (const release of this.releases.values()) {
            release();
        }
        this.list = [];
    }
}
