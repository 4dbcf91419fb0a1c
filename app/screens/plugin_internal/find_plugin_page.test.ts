/*
 * Checks which links resolve to a plugin page of one server whose URL has a path of its own,
 * `/team/`. Accepted links come back as the full page URL, all others as undefined.
 */
import {expect, it} from 'vitest';
import {findPluginPage} from './find_plugin_page';

const PAGE = 'https://chat.example.org/team/plugins/polls/new?a=1';

it.each([
    [PAGE, PAGE],
    ['halvane://chat.example.org/team/plugins/polls/new?a=1', PAGE],
    ['/plugins/polls/new?a=1', PAGE],
    ['https://evil.example/?https://chat.example.org/team/plugins/polls/new', undefined],
    ['https://chat.example.org.evil.example/team/plugins/polls/new', undefined],
    ['https://chat.example.org@evil.example/team/plugins/polls/new', undefined],
    ['https://chat.example.org/team/plugins/../../login', undefined],
    ['https://chat.example.org/plugins/polls/new', undefined],
    ['//evil.example/plugins/polls/new', undefined],
    ['javascript:alert(1)//plugins/polls/new', undefined],
])('resolves %s to %s', (link, page) => {
    // The server URL ends in a slash here, yet the expected page has a single slash between `team`
    // and `plugins`.
    expect(findPluginPage(link, 'https://chat.example.org/team/')).toBe(page);
});
