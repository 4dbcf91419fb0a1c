import type {TestApp} from './test_app';

/** Something happens while the server's answer to the next request is on its way; `request` is a part of its address. */
export function meanwhile({client}: Pick<TestApp, 'client'>, happen: () => unknown, request = ''): void {
    const {surroundings} = client;
    const {fetch: send = globalThis.fetch} = surroundings;
    surroundings.fetch = async (url, init) => {
        const answer = await send(url, init);
        if (url.includes(request)) {
            surroundings.fetch = send;
            await happen();
        }
        return answer;
    };
}
