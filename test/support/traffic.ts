import {setTimeout as sleep} from 'node:timers/promises';
import type {TestApp} from './test_app';

/** Notes what an app asks of its server, and how often its store changes. */
export function watchTraffic(app: TestApp) {
    const {surroundings} = app.client;
    const {fetch = globalThis.fetch} = surroundings;
    let requests: string[] = [];
    let updates = 0;
    let open = 0;
    surroundings.fetch = async (url, init) => {
        const {pathname, searchParams} = new URL(url);
        const path = pathname.replace('/api/v4', '').replaceAll(/\/[a-z0-9]{26}(?=\/|$)/g, '/:id');
        requests.push(`${init.method?.toUpperCase()} ${path}${searchParams.has('since') ? '?since' : ''}`);
        open += 1;
        try {
            const answer = await fetch(url, init);
            // The rest of it may take a while on a busy machine.
            await answer
                .clone()
                .arrayBuffer()
                .catch(() => undefined);
            return answer;
        } finally {
            open -= 1;
        }
    };
    let state = app.getState();
    app.subscribe(() => {
        updates += state === app.getState() ? 0 : 1;
        state = app.getState();
    });
    return {
        getUpdates: () => updates,
        /** What there was since the last time. */
        take() {
            const taken = {requests, updates};
            requests = [];
            updates = 0;
            return taken;
        },
        /** Waits until the app wants nothing more of the server. */
        async settle() {
            for (let quiet = 0; quiet < 3; quiet = open ? 0 : quiet + 1) {
                await sleep(4);
            }
        },
    };
}
