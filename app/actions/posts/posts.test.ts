/*
 * Runs post actions against a test chat server and compares the store, and at times the server's
 * answers, before and after. Each test signs in a user, enters the channel "planning" and
 * dispatches its actions there. The controls of the chat make chosen requests fail or answer late,
 * so that a test can look at the state while a request is open and again once it was refused.
 * Several tests take a snapshot with a local function and expect an equal one after a change was
 * undone.
 */
import {expect, it} from 'vitest';
import {getThreads} from '@/actions/threads/load_threads';
import {getChannelStats, getCurrentChannel} from '@/store/selectors/channels/channels';
import {isManuallyUnread} from '@/store/selectors/channels/unread_counts';
import {getCurrentUserId} from '@/store/selectors/current';
import {isPostFlagged} from '@/store/selectors/posts/posts';
import {getMyPreferences} from '@/store/selectors/settings/preferences';
import {getTeamUnread} from '@/store/selectors/teams';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {meanwhile} from '../../../test/support/meanwhile';
import {receivedPost} from './action_creators';
import {deletePost, removePost} from './delete_post';
import {editPost} from './edit_post';
import {loadPostsIfNecessaryWithRetry} from './loading/load_channel_posts';
import {setUnreadPost} from './mark_post_unread';
import {pinPost, unpinPost} from './pin_post';
import {addReaction, removeReaction} from './react_to_post';
import {flagPost, unflagPost} from './save_post';
import {createPost} from './send_post';

const chat = await startChat();
const ROOT = 'Shall we meet on Monday?';

async function openPlanning(username = 'ada') {
    const app = await enterChannel(await chat.signIn(username), 'planning');
    // The pinned counts in the snapshots are read from these stats, so they have to be in the
    // store first.
    app.dispatch({type: 'RECEIVED_CHANNEL_STATS', data: await app.client.getChannelStats(app.channelId)});
    return app;
}

it('edits and deletes a post', async () => {
    const ada = await openPlanning();
    await ada.dispatch(createPost({channel_id: ada.channelId, message: 'Tusday'}));
    const post = ada.find('Tusday');
    // The failure holds for one request only: the same edit goes through further down.
    chat.controls.fail('PUT /posts/:id/patch');
    expect((await ada.dispatch(editPost({...post, message: 'Tuesday'}))).error).toBeTruthy();
    // `toBe` asks for the very same object, so a failed edit must not even replace the record with
    // an equal one.
    expect(ada.find('Tusday')).toBe(post);
    const props = {from_another_device: 'true'};
    ada.dispatch(receivedPost(await ada.client.patchPost({id: post.id, props})));
    // `post` dates from before the other device set the props. Sending this older copy must change
    // the message without taking the props away.
    await ada.dispatch(editPost({...post, message: 'Tuesday'}));
    expect(ada.find('Tuesday').edit_at).toBeGreaterThan(0);
    expect(ada.find('Tuesday').props).toMatchObject(props);

    await ada.dispatch(deletePost(ada.find('Tuesday')));
    expect(ada.find('Tuesday').state).toBe('DELETED');
    // The author's store keeps the post and marks it as deleted, while somebody who enters the
    // channel afterwards doesn't get it at all.
    expect((await openPlanning('ben')).getMessages()).not.toContain('Tuesday');
});

// In the second run the post has also left the store when the refusal arrives, so there is no
// marked record that could simply be unmarked.
it.each([false, true])('restores a post that could not be deleted, also if it was removed: %s', async isOff => {
    const ada = await openPlanning();
    const {id, user_id: userId} = ada.find(ROOT);
    // The pin, the reaction and the followed thread are also stored outside the post record, so
    // each could get lost when the post comes back.
    await ada.dispatch(pinPost(id));
    await ada.dispatch(addReaction(id, 'tada'));
    await ada.dispatch(getThreads(userId, ada.teamId, {unread: false}));
    const describe = () => {
        const {posts, search, threads} = ada.getState().entities;
        return {
            followed: threads.threadsInTeam[ada.teamId],
            messages: ada.getMessages(),
            replies: posts.postsInThread.get(id),
            reactions: Object.keys(posts.reactions.get(id) ?? {}),
            pinned: [search.pinned[ada.channelId], getChannelStats(ada.getState(), ada.channelId)?.pinnedpost_count],
        };
    };
    const before = describe();

    // The refusal takes 50 ms, which leaves time to remove the post and to write another one while
    // the deletion is open. That is why `deleting` is awaited only later.
    chat.controls.delay('DELETE /posts/:id', 50);
    chat.controls.fail('DELETE /posts/:id', 403);
    const post = ada.find(ROOT);
    const deleting = ada.dispatch(deletePost(post));
    if (isOff) {
        ada.dispatch(removePost(post));
    }
    // The reply disappears together with its root, before the server has answered.
    expect(ada.getMessages()).not.toContain('Monday is fine.');
    await ada.dispatch(createPost({channel_id: ada.channelId, message: 'Meanwhile'}));
    expect(await deleting).toEqual({error: expect.objectContaining({status_code: 403})});
    // Messages run from new to old, so the new post comes first. It has to outlast the rollback,
    // which putting the whole earlier state back would not allow.
    expect(describe()).toEqual({...before, messages: ['Meanwhile', ...before.messages]});
    expect(ada.find(ROOT).state).toBeUndefined();
});

it('keeps a post deleted if only the answer was lost', async () => {
    const ada = await openPlanning();
    await ada.dispatch(createPost({channel_id: ada.channelId, message: 'A slip'}));
    const post = ada.find('A slip');
    // `fetch` reports a broken connection as a TypeError, which doesn't tell whether the server
    // has carried out the request.
    meanwhile(ada, () => {
        throw new TypeError('The answer got lost.');
    });
    expect(await ada.dispatch(deletePost(post))).toEqual({data: true});
    expect(ada.find('A slip').state).toBe('DELETED');
});

it('shows a post again if the app was closed before the deletion reached the server', async () => {
    const ada = await openPlanning();
    const {channelId: data, teamId} = ada;
    ada.dispatch({type: 'SELECT_CHANNEL', data, extra: {channel: getCurrentChannel(ada.getState()), teamId}});
    ada.dispatch({type: 'WEBSOCKET_SUCCESS', timestamp: ada.client.now()});
    const text = 'Monday is fine.';
    const post = ada.find(text);
    const {environment} = ada.client;
    const {fetch} = environment;
    // This promise never settles, so the deletion gets neither an answer nor a rollback. Awaiting
    // it would hang the test.
    environment.fetch = () => new Promise(() => {});
    ada.dispatch(deletePost(post));
    ada.dispatch(removePost(post));
    environment.fetch = fetch;
    // Restores the state as it is now, without the post, as a restart would. Only the loading that
    // follows can bring the post back.
    ada.dispatch({type: 'persist/RESTORE', payload: ada.getState()});
    expect(ada.getMessages()).not.toContain(text);
    await ada.dispatch(loadPostsIfNecessaryWithRetry(ada.channelId));
    expect(ada.getMessages()).toContain(text);
});

it('pins and unpins, saves and unsaves, adds and removes a reaction', async () => {
    const ada = await openPlanning();
    const {id} = ada.find('I booked the large room.');
    // The order matters: `before[1]` below is the pinned count.
    const describe = () => {
        const {posts} = ada.getState().entities;
        return [
            ada.find('I booked the large room.').is_pinned,
            getChannelStats(ada.getState(), ada.channelId)?.pinnedpost_count,
            isPostFlagged(id, getMyPreferences(ada.getState())),
            Object.values(posts.reactions.get(id) ?? {}).map(({emoji_name}) => emoji_name),
        ];
    };
    const before = describe();
    const pinned = Number(before[1]) + 1;
    await Promise.all([pinPost(id), flagPost(id), addReaction(id, 'tada')].map(ada.dispatch));
    expect(describe()).toEqual([true, pinned, true, ['tada']]);
    await Promise.all([unpinPost(id), unflagPost(id), removeReaction(id, 'tada')].map(ada.dispatch));
    expect(describe()).toEqual(before);

    // The later choice counts, even if the answer to the earlier one takes longer.
    chat.controls.delay('POST /posts/:id/pin', 50);
    chat.controls.delay('POST /reactions', 50);
    await Promise.all(
        [pinPost(id), unpinPost(id), addReaction(id, 'tada'), removeReaction(id, 'tada')].map(ada.dispatch),
    );
    expect(describe()).toEqual(before);

    // Another device removes the reaction at the same moment.
    await ada.dispatch(addReaction(id, 'tada'));
    await ada.client.removeReaction(getCurrentUserId(ada.getState()), id, 'tada');
    // The store still has the reaction, but the server has none to remove. `removeReaction` takes
    // "not found" as success and clears the store.
    await ada.dispatch(removeReaction(id, 'tada'));
    expect(describe()).toEqual(before);

    for (const route of ['PUT /users/:id/preferences', 'POST /posts/:id/pin']) {
        chat.controls.fail(route);
    }
    await Promise.all([flagPost(id), pinPost(id)].map(ada.dispatch));
    expect(describe()).toEqual(before);
    // One message for each of the two failures, and none for the steps before, not even for the
    // reaction that was already gone.
    expect(ada.told).toHaveLength(2);
});

it('marks a post and all later ones as unread', async () => {
    const ada = await openPlanning();
    const {channelId, teamId} = ada;
    const {id, user_id: userId, create_at: time} = ada.find(ROOT);
    const countUnread = () => {
        const {channels} = ada.getState().entities;
        const seen = channels.myMembers[channelId]?.msg_count ?? 0;
        return [
            (channels.channels[channelId]?.total_msg_count ?? 0) - seen,
            getTeamUnread(ada.getState(), teamId)?.msg_count ?? 0,
        ];
    };
    const [inChannel = 0, inTeam = 0] = countUnread();
    chat.controls.fail('POST /users/:id/posts/:post/set_unread');
    expect((await ada.dispatch(setUnreadPost(userId, id))).error).toBeTruthy();
    expect(ada.told).toHaveLength(1);
    // A refused request changes neither the counts nor the manual mark.
    expect([isManuallyUnread(ada.getState(), channelId), ...countUnread()]).toEqual([false, inChannel, inTeam]);

    await ada.dispatch(setUnreadPost(userId, id));
    // The index is the number of newer posts, and the post itself adds one: at index 3, four posts
    // are unread.
    const following = ada.getMessages().indexOf(ROOT) + 1;
    // The team's count moves by the difference in this channel. With 5 unread in the team, 1 of
    // them here, and 4 here afterwards, it is 5 + 4 - 1 = 8.
    expect(countUnread()).toEqual([following, inTeam + following - inChannel]);
    expect(isManuallyUnread(ada.getState(), channelId)).toBe(true);
    // The last view has to lie before the post's own time, or the post itself would count as seen.
    expect(ada.getState().views.channel.lastChannelViewTime[channelId]).toBeLessThan(time);
});
