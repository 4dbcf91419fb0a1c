/*
 * Runs `openURL` against a stubbed `window`, and checks both whether its promise resolves and
 * which arguments reach `window.open`.
 */
import {afterEach, expect, it, vi} from 'vitest';
import {openURL} from './open_url';

afterEach(() => {
    vi.unstubAllGlobals();
});

// `undefined` marks a URL that must reject without opening anything. URL parsing drops the leading
// space and the newline, so the second row still counts as `javascript:`.
it.each([
    ['javascript:alert(1)', undefined],
    [' java\nscript:alert(1)', undefined],
    ['DATA:text/html,x', undefined],
    ['blob:https://a.b/c', undefined],
    ['about:blank', undefined],
    ['no address', undefined],
    ['https://a.b', ['https://a.b/', '_blank', 'noopener,noreferrer']],
    ['mailto:a@b.c', ['mailto:a@b.c', '_self', 'noopener,noreferrer']],
])('opens %j unless its scheme is unsafe', async (url, opened) => {
    const open = vi.fn();
    vi.stubGlobal('window', {open});
    const result = await openURL(url).then(
        () => 'opened',
        () => 'failed',
    );
    expect(result).toBe(opened ? 'opened' : 'failed');
    expect(open.mock.calls).toEqual(opened ? [opened] : []);
});
