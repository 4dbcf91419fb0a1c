/*
 * Runs `ImageCache` against a small local web server that stands for a foreign site, next to the
 * user's own chat server. The local server records the URL and the authorization header of each
 * request, which shows how often a file was fetched and whether the token went along.
 */
import {createServer, type OutgoingHttpHeaders} from 'node:http';
import type {AddressInfo} from 'node:net';
import {readFile} from '@platform/file_cache';
import {afterAll, expect, it} from 'vitest';
import {startChat} from '../../../test/support/chat';
import {ImageCache} from './image_cache';

const chat = await startChat();

const answers: Record<string, OutgoingHttpHeaders> = {
    '/photo.png': {'Content-Type': 'image/jpeg'},
    '/report': {'Content-Type': 'image/png', 'Content-Disposition': 'inline;filename="report.pdf";'},
    '/page.png': {'Content-Type': 'text/html'},
};
const requests: Array<{url?: string; authorization?: string}> = [];
const server = createServer(({url = '', headers: {authorization}}, response) => {
    requests.push({url, authorization});
    // The query is cut off before the lookup, so `/photo.png?from=…` gets the answer for
    // `/photo.png`. Unlisted paths get a 404.
    const headers = answers[url.split('?', 1)[0] ?? ''];
    response.writeHead(headers ? 200 : 404, headers).end('content');
});
// Port 0 lets the system pick a free port, so `origin` can only be built once the server listens.
await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
afterAll(() => server.closeAllConnections());
const origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

it('downloads a file once, and sends the session token only to the own server', async () => {
    const ada = await chat.signIn('ada');
    const ownUrl = ada.client.getUrl();
    // The own server's address appears in the query, which must not be enough to get the token:
    // only the start of a URL counts.
    const url = `${origin}/photo.png?from=${ownUrl}/`;
    const heard: unknown[] = [];
    const load = () => ada.dispatch(ImageCache.cache('', url, path => heard.push(path)));
    // The first two calls share one running download. The third starts after it has ended and
    // finds the stored copy.
    const paths = await Promise.all([load(), load()]);
    paths.push(await load());
    expect(new Set(paths).size).toBe(1);
    expect(heard).toEqual(paths);
    expect(requests).toEqual([{url: url.slice(origin.length), authorization: undefined}]);
    expect(await (await readFile(paths[0] ?? ''))?.text()).toBe('content');
    expect(await ImageCache.getCacheFile('', url)).toEqual({exists: true, path: paths[0]});

    const myPicture = `${ada.client.getBaseRoute()}/users/me/image`;
    expect(await ada.dispatch(ImageCache.cache('', myPicture))).not.toBeNull();
});

// The extension comes from the file name in `Content-Disposition`, then from the content type, and
// not from the URL: `/photo.png` becomes `.jpg`. Web pages and failed requests give null, which
// `String` turns into text for the pattern.
it.each([
    ['/photo.png', /\/\d+\.jpg$/],
    ['/report', /\/\d+\.pdf$/],
    ['/page.png', /^null$/],
    ['/missing.png', /^null$/],
])('stores %s as %s', async (path, stored) => {
    const ada = await chat.signIn('ada');
    expect(String(await ada.dispatch(ImageCache.cache('', origin + path)))).toMatch(stored);
    expect(ImageCache.isDownloading(origin + path)).toBe(false);
});
