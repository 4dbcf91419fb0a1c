/*
 * Checks the exact data that leaves the app by sending a real crash report and a real analytics
 * event to a local HTTP server. Each test starts a send and then takes the request with `receive`.
 * `toEqual` fails on any additional field, so a library update that begins to send more breaks
 * these tests.
 */
import {once} from 'node:events';
import {createServer} from 'node:http';
import type {AddressInfo} from 'node:net';
import {text} from 'node:stream/consumers';
import {afterAll, expect, test} from 'vitest';
import {rudder} from './rudder';
import {connectSentry} from './sentry';

/**
 * Port 0 lets the system choose a free port, which is known only after the "listening" event.
 */
const service = createServer().listen(0, '127.0.0.1');
await once(service, 'listening');
afterAll(() => service.close());
const host = `127.0.0.1:${(service.address() as AddressInfo).port}`;

/** Answers the next request, and returns the JSON documents in its lines. */
async function receive(): Promise<Record<string, unknown>[]> {
    // Only a request that arrives after this call is seen, so tests call it right after sending,
    // with no other await between.
    const [request, answer] = await once(service, 'request');
    const lines = (await text(request)).split('\n');
    answer.end('{}');
    return lines.map(line => JSON.parse(line));
}

test('a crash report contains only what the app has reported', async () => {
    const report = {
        logger: 'script',
        error: new TypeError('Oops'),
        user: {userID: 'u1', email: '', username: ''},
        extra: {currentTeam: {id: 't1'}},
        tags: {serverBuildNumber: '6.3.0'},
    };
    const breadcrumb = {category: 'uncaught-non-error', message: 'Before', level: 'warn', timestamp: 1} as const;
    // The report has no `message`, so `connectSentry` takes the branch that captures `error` as an
    // exception.
    connectSentry(`http://key@${host}/1`)(report, [breadcrumb]);
    // Sentry's envelope has one JSON document per line: its header, the item's header, then the
    // event.
    const [, , event] = await receive();
    const {error, ...rest} = report;
    expect(event).toEqual({
        ...rest,
        breadcrumbs: [{...breadcrumb, level: 'warning'}],
        exception: {values: [expect.objectContaining({type: 'TypeError', value: 'Oops'})]},
        level: 'error',
        platform: 'javascript',
        sdk: expect.objectContaining({settings: {infer_ip: 'never'}}),
        event_id: expect.any(String),
        timestamp: expect.any(Number),
    });
});

test('an event for analytics contains only what the app has tracked', async () => {
    await rudder.setup('key', {url: `http://${host}`, flushAt: 20});
    // One event is fewer than the 20 of `flushAt`, so this also relies on the library sending a
    // batch that isn't full. No `identify` came before, so `userId` is undefined and missing from
    // the JSON.
    rudder.track('api_posts_create', {category: 'api'}, {context: {ip: '0.0.0.0'}, anonymousId: '0'});
    const [{batch} = {}] = await receive();
    const library = {name: 'analytics-service-worker', version: expect.any(String)};
    expect(batch).toEqual([
        {
            type: 'track',
            event: 'api_posts_create',
            properties: {category: 'api'},
            context: {ip: '0.0.0.0', library},
            anonymousId: '0',
            channel: 'service-worker',
            _metadata: {serviceWorkerVersion: library.version},
            messageId: expect.any(String),
            originalTimestamp: expect.any(String),
            sentAt: expect.any(String),
        },
    ]);
});
