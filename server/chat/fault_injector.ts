import {createMiddleware} from 'hono/factory';
import {type Env, type Fields, isRecord} from './http';

interface Fault {
    route: string;
    /** The number of calls that are still affected. */
    remainingCalls: number;
    /** Runs before the route. If it returns a response, the route is skipped. */
    intercept: () => unknown;
}

/** Whether a call such as "GET /channels/x1/posts" matches a route such as "GET /channels/:id/posts". */
function matchesRoute(route: string, call: string): boolean {
    const expected = route.split('/');
    const actual = call.split('/');
    return expected.length === actual.length && expected.every((part, i) => part.startsWith(':') || part === actual[i]);
}

const withoutEmpty = (record: Fields): Fields =>
    Object.fromEntries(Object.entries(record).filter(([, value]) => value && !(Array.isArray(value) && !value.length)));

/** Makes calls of the API wait or fail, for tests. */
export class FaultInjector {
    private faults: Fault[] = [];
    private readonly releases = new Map<string, () => void>();
    /** Whether answers leave out what a client can do without. */
    isSparse = false;

    readonly middleware = createMiddleware<Env>(async (c, next) => {
        const call = `${c.req.method} ${c.req.path.replace('/api/v4', '')}`;
        const matching = this.faults.filter(({route}) => matchesRoute(route, call));
        for (const fault of matching) {
            fault.remainingCalls--;
        }
        this.faults = this.faults.filter(({remainingCalls}) => remainingCalls > 0);
        for (const {intercept} of matching) {
            const answer = await intercept();
            if (answer instanceof Response) {
                return answer;
            }
        }
        await next();
        if (this.isSparse && c.res.headers.get('Content-Type')?.startsWith('application/json')) {
            const data = JSON.parse(await c.res.text(), (_, value) => (isRecord(value) ? withoutEmpty(value) : value));
            const isAcknowledgement = c.req.method !== 'GET' && data?.status === 'OK';
            c.res = new Response(JSON.stringify(isAcknowledgement ? null : data), c.res);
        }
        return undefined;
    });

    /** Runs `intercept` before the next calls of a route. If it throws or returns a response, the route doesn't run. */
    add(route: string, remainingCalls: number, intercept: () => unknown): void {
        this.faults.push({route, remainingCalls, intercept});
    }

    /** Lets the calls of a route wait until `release`. */
    hold(route: string): void {
        const released = new Promise<void>(resolve => this.releases.set(route, resolve));
        this.add(route, Number.POSITIVE_INFINITY, () => released);
    }

    /** Lets the waiting calls of a route continue, and removes all its faults, also those of `add`. */
    release(route: string): void {
        this.releases.get(route)?.();
        this.faults = this.faults.filter(fault => fault.route !== route);
    }

    clear(): void {
        for (const release of this.releases.values()) {
            release();
        }
        this.faults = [];
        this.isSparse = false;
    }
}
