/*
 * Follows links of several kinds on one shared chat server and checks the channel that opens, the
 * screens put on top of it and the messages told. Each test signs ada in and starts in planning,
 * so staying there means that a link was ignored or failed. Late answers are covered in two ways:
 * by holding a request while the user moves on, and by calling the function from expectLink after
 * the user has acted.
 */
import {expect, it} from 'vitest';
import {handleSelectChannel} from '@/actions/channels/switch_channel';
import {handlePostDraftChanged, saveDraft} from '@/actions/drafts/save_draft';
import {selectPost} from '@/actions/posts/select_post';
import {handleViewingGlobalThreadsScreen} from '@/actions/threads/threads_screen';
import {getUserByUsername} from '@/actions/users/profiles';
import {getChannelByName, getCurrentChannel} from '@/store/selectors/channels/channels';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {expectLink, handleGotoLocation} from './follow_link';
import {showPermalink} from './permalink';

const NO_CONNECTION = 'mobile.failed_network_action.title';
const chat = await startChat();
const group = [...chat.chat.db.channels.values()].find(({type}) => type === 'G');

it.each([
    ['/alpha/channels/books', 'Books'],
    ['/alpha/messages/@cleo', 'Cleo Marsh'],
    [`/alpha/messages/${group?.id}`, 'Ben Ortiz, Cleo Marsh'],
])('opens the channel of %s', async (path, name) => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    expect(await ada.dispatch(handleGotoLocation(chat.url + path))).toEqual({data: true});
    await ada.until(state => getCurrentChannel(state)?.display_name === name);
});

it('opens the direct channel of a stored user without a network', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    // Puts ben into the store, so that the link below needs no request to find the user.
    await ada.dispatch(getUserByUsername('ben'));
    // Rejects with a TypeError, as fetch does when a request can't reach the network.
    ada.client.environment.fetch = async () => Promise.reject(new TypeError('There is no network.'));
    await ada.dispatch(handleGotoLocation(`${chat.url}/alpha/messages/@ben`));
    expect(getCurrentChannel(ada.getState())?.display_name).toBe('Ben Ortiz');
});

it('opens plugin pages and permalinks on top of the current channel', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const {id} = ada.find('Monday is fine.');
    // The site address differs from the one that the app uses. The link below has http where this
    // setting has https, and must still count as a link into the server.
    ada.dispatch({type: 'CLIENT_CONFIG_RECEIVED', data: {SiteURL: 'https://site.example.com'}});
    await ada.dispatch(handleGotoLocation('http://site.example.com/plugins/polls/new'));
    await ada.dispatch(handleGotoLocation(`/_redirect/pl/${id}`));
    // The plugin link is reduced to its path, because the session is valid at the address that the
    // app uses, not at the site address. The exact list also shows that nothing else was opened.
    expect(ada.opened).toEqual([
        ['PluginInternal', {link: '/plugins/polls/new'}],
        ['Permalink', expect.objectContaining({focusedPostId: id})],
    ]);
});

it('opens no permalink after the user has opened another channel', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const route = 'GET /users/:id/teams/:id/channels';
    chat.controls.hold(route);
    // Not awaited: the link to the other team waits for the held request while ada opens budget.
    const link = ada.dispatch(showPermalink('beta', ada.find('Monday is fine.').id));
    await ada.dispatch(handleSelectChannel(getChannelByName(ada.getState(), 'budget')?.id ?? ''));
    chat.controls.release(route);
    await link;
    expect(ada.opened).toEqual([]);
});

it('ignores the link of a late answer after the user has gone on writing or opened the threads screen', async () => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    const write = (text: string) => ada.dispatch(handlePostDraftChanged(ada.channelId, text));
    // The command is in the draft before expectLink is called, so this text doesn't count as
    // writing; the longer one in the first step does.
    write('/join budget');
    for (const act of [
        () => write('/join budget Ben, please call'),
        () => {
            // With a thread selected, its draft counts too, not just that of the channel.
            ada.dispatch(selectPost('thread'));
            ada.dispatch(saveDraft({channelId: '', rootId: 'thread'}, 'I have it'));
        },
        () => ada.dispatch({type: 'FORM_TEXTS_CHANGED', formId: 'edit_post', texts: {message: 'On Monday'}}),
        () => ada.dispatch(handleViewingGlobalThreadsScreen()),
    ]) {
        // Called anew for each step, so that the place and the texts are compared with those just
        // before it and earlier steps have no effect.
        const open = ada.dispatch(expectLink());
        act();
        await open('/alpha/channels/budget');
        expect(getCurrentChannel(ada.getState())?.name).toBe('planning');
    }
});

// Without an @, the last part is taken for the id of a group channel, so the second message speaks
// of a channel and not of a user.
it.each([
    ['/alpha/messages/@nobody', 'mobile.server_link.unreachable_user.error'],
    ['/alpha/messages/nowhere', 'mobile.server_link.unreachable_channel.error'],
])('reports that the target of %s does not exist', async (path, text) => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    expect(await ada.dispatch(handleGotoLocation(path))).toEqual({data: false});
    expect(ada.told).toEqual([text]);
    expect(getCurrentChannel(ada.getState())?.name).toBe('planning');
});

// A single lost answer would be made good by a retry, so the loss has to outlast the retries. For
// the expired session, the empty list means that the link adds no message at all.
it.each([
    ['a missing connection', () => chat.controls.truncateAnswer('GET /teams/name/:name', 4), [NO_CONNECTION]],
    ['an expired session', () => chat.controls.fail('GET /teams/name/:name', 401), []],
])('does not report %s as a missing channel', async (_, fail, expected) => {
    const ada = await enterChannel(await chat.signIn('ada'), 'planning');
    fail();
    // The channel is not stored, so the team is requested and the failure is met. With an intact
    // answer, this link would be reported as a missing channel.
    await ada.dispatch(handleGotoLocation('/beta/channels/nowhere'));
    expect(ada.told).toEqual(expected);
});
