import type {TestApp} from './test_app';

/**
 * Runs a function between the server's answer to the next request and its arrival in the app. `request` limits this to URLs
 * that contain a text.
 */
export function meanwhile({client}: Pick<TestApp, 'client'>, run: () => unknown, request = ''): void {
    const {environment} = client;
    const {fetch: send = globalThis.fetch} = environment;
    environment.fetch = async (url, init) => {
        const answer = await send(url, init);
        if (url.includes(request)) {
            environment.fetch = send;
            await run();
        }
        return answer;
    };
}
