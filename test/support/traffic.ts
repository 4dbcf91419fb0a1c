import {setTimeout as sleep} from 'node:timers/promises';
import type {TestApp} from './test_app';

/** Records an app's requests from now on, such as "GET /channels/:id/posts", and counts the changes of its store. */
export function watchTraffic(app: TestApp) {
    const {environment} = app.client;
    const {fetch = globalThis.fetch} = environment;
    let requests: string[] = [];
    let updates = 0;
    let openRequests = 0;
    environment.fetch = async (url, init) => {
        const {pathname, searchParams} = new URL(url);
        const path = pathname.replace('/api/v4', '').replaceAll(/\/[a-z0-9]{26}(?=\/|$)/g, '/:id');
        requests.push(`${init.method?.toUpperCase()} ${path}${searchParams.has('since') ? '?since' : ''}`);
        openRequests += 1;
        try {
            const answer = await fetch(url, init);
            // On a busy machine, the body can arrive much later than the headers.
            await answer
                .clone()
                .arrayBuffer()
                .catch(() => undefined);
            return answer;
        } finally {
            openRequests -= 1;
        }
    };
    let state = app.getState();
    app.subscribe(() => {
        updates += state === app.getState() ? 0 : 1;
        state = app.getState();
    });
    return {
        getUpdates: () => updates,
        /** Returns the requests and updates since the last call. */
        take() {
            const taken = {requests, updates};
            requests = [];
            updates = 0;
            return taken;
        },
        /** Waits until the app sends no more requests. */
        async settle() {
            for (let quiet = 0; quiet < 3; quiet = openRequests ? 0 : quiet + 1) {
                await sleep(4);
            }
        },
    };
}
