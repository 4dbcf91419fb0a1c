/*
 * Runs app bindings against a test chat server and checks what the user gets: a text, an error, a
 * screen or a post. The tests share one signed-in client, whose `opened` list records the screens,
 * so those that check it empty it first. The last test changes the server's settings and signs in
 * a second user.
 */
import {expect, it} from 'vitest';
import {selectPost} from '@/actions/posts/select_post';
import type {AppBindingRecord} from '@/model/apps/types';
import {findPosts} from '@/model/posts/posts';
import {getPostIdsInChannel, getPostsInThread} from '@/store/selectors/posts/posts';
import {startChat} from '../../test/support/chat';
import {enterChannel} from '../../test/support/enter_channel';
import {postEphemeralCallResponseForPost} from './ephemeral_answers';
import {runBinding} from './run_binding';

const chat = await startChat();
const ada = await enterChannel(await chat.signIn('ada'), 'planning');
/**
 * A reply rather than a root post, so that the later tests can tell the post's own id from the id
 * of its thread.
 */
const reply = ada.find('Monday is fine.');

const [garden] = chat.chat.apps;
if (garden) {
    // Adds an answer with a link scheme that apps may not open. The call must then end in an error
    // text, and no screen may open.
    garden.calls['/trick/submit'] = () => ({type: 'navigate', navigate_to_url: 'intent://scan/#Intent;end'});
}

// Each row holds the path to call, the names of the screens expected to open, and the texts
// expected in order. The prefix said or failed shows which handler received the text.
it.each([
    ['/later', [], ['said I shall remind you.']],
    ['/locked', [], ['failed The gate is locked, and Mats has the key.']],
    ['/odd', [], ['failed App response type not supported. Response type: call.']],
    ['/garbled', [], [expect.stringMatching(/^failed ./)]],
    ['/nowhere', [], ['failed No app answers this call.']],
    ['/trick', [], ['failed Unable to open the link.']],
    ['/map', ['PluginInternal'], []],
    ['/order', ['AppForm'], []],
])('acts on the answer of %s', async (path, screens, told) => {
    // The list is emptied in place because the client is shared by all rows; screens of an earlier
    // row would otherwise be counted again.
    ada.opened.length = 0;
    const heard: string[] = [];
    const binding: AppBindingRecord = {app_id: 'garden', location: '/post_menu/x', label: 'x', call: {path}};
    await ada.dispatch(
        runBinding(
            binding,
            {channel_id: ada.channelId, post_id: reply.id},
            {
                showText: text => heard.push(`said ${text}`),
                showError: text => heard.push(`failed ${text}`),
            },
        ),
    );
    expect(heard).toEqual(told);
    // Only the names are compared here. The parameters of a form screen are checked in a test of
    // their own.
    expect(ada.opened.map(([name]) => name)).toEqual(screens);
});

it('opens no link if the user has opened another channel in the meantime', async () => {
    ada.opened.length = 0;
    const binding = {app_id: 'garden', location: '/post_menu/x', label: 'x', call: {path: '/map'}};
    // Any call of a handler makes the test fail, so a text or error can't slip by unnoticed.
    const handlers = {showText: expect.fail, showError: expect.fail};
    // The promise is not awaited yet, so the channel can change while the call is still under way.
    const running = ada.dispatch(runBinding(binding, {channel_id: ada.channelId}, handlers));
    ada.dispatch({type: 'SELECT_CHANNEL', data: 'another'});
    await running;
    // Goes back to the first channel, because the tests below use the same client and its current
    // channel.
    ada.dispatch({type: 'SELECT_CHANNEL', data: ada.channelId});
    expect(ada.opened).toEqual([]);
});

it('opens a form with the context of the binding', async () => {
    ada.opened.length = 0;
    // The form brings its own call, so no request to the app is needed before the screen can open.
    const form = {title: 'Water', fields: [], call: {path: '/water'}};
    const binding = {app_id: 'garden', location: '/post_menu/x', label: 'x', form};
    const channel_id = ada.channelId;
    await ada.dispatch(
        runBinding(
            binding,
            {channel_id},
            {showText: expect.fail, showError: expect.fail, expand: {post: 'all', user: 'all'}},
        ),
    );
    // The app and location come from the binding, the channel from the caller. The team is not
    // passed in, so it has to be filled in along the way.
    const context = {app_id: 'garden', location: '/post_menu/x', channel_id, team_id: ada.teamId};
    const call = {path: '/water', context, expand: {post: 'all', user: 'all'}};
    expect(ada.opened).toEqual([['AppForm', {form, call}]]);
});

it("posts an answer to a reply in its thread, as the app's bot user", async () => {
    // The answer names a bot user, which must become the author instead of ada.
    await ada.dispatch(postEphemeralCallResponseForPost({app_metadata: {bot_user_id: 'bot'}}, 'Done.', reply));
    const {posts} = ada.getState().entities.posts;
    // The new post must hang on the thread's root. The id of the reply itself would be wrong here,
    // since a reply can't have replies of its own.
    expect([...posts.values()].find(({message}) => message === 'Done.')).toMatchObject({
        root_id: reply.root_id,
        user_id: 'bot',
    });
});

it('with collapsed threads, posts an answer in the channel or in the open thread', async () => {
    // Set before ben signs in, so that his client starts with collapsed threads.
    chat.controls.changeConfig({CollapsedThreads: 'always_on'});
    const ben = await enterChannel(await chat.signIn('ben'), 'planning');
    const root = ben.find('Shall we meet on Monday?');
    // No thread is open at this point, so this answer has to show up in the channel as well as in
    // the thread.
    await ben.dispatch(postEphemeralCallResponseForPost({}, 'On the list.', root));
    // Opening the thread between the two posts is the only difference between them, so the order
    // of these steps matters.
    ben.dispatch(selectPost(root.id));
    await ben.dispatch(postEphemeralCallResponseForPost({}, 'On it already.', root));

    const {posts} = ben.getState().entities.posts;
    const messagesOf = (ids?: string[] | null) => findPosts(posts, ids ?? []).map(({message}) => message);
    // Both answers belong to the thread, whether or not it was open when they were posted.
    expect(messagesOf(getPostsInThread(ben.getState()).get(root.id))).toEqual(
        expect.arrayContaining(['On the list.', 'On it already.']),
    );
    // The channel list tells the two apart: the answer given while the thread was open must stay
    // out of it.
    const inChannel = messagesOf(getPostIdsInChannel(ben.getState(), ben.channelId));
    expect(inChannel).toContain('On the list.');
    expect(inChannel).not.toContain('On it already.');
});
