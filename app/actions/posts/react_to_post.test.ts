/*
 * Checks which emoji name and which post a reaction ends up with. The names are read back from the
 * server, because that is where reactions under different names would be counted apart.
 */
import {expect, it} from 'vitest';
import {getRunningQueues} from '@/actions/run_in_queue';
import {getCurrentUserId} from '@/store/selectors/current';
import {startChat} from '../../../test/support/chat';
import {enterChannel} from '../../../test/support/enter_channel';
import {addReaction, addReactionToLatestPost} from './react_to_post';
import {createPost} from './send_post';

const chat = await startChat();

async function openPlanning(username: string) {
    const app = await enterChannel(await chat.signIn(username), 'planning');
    return {
        ...app,
        send: (message: string) => app.dispatch(createPost({channel_id: app.channelId, message})),
        getReactions: async (message: string) =>
            (await app.client.getReactionsForPost(app.find(message).id)).map(({emoji_name}) => emoji_name),
    };
}

it('counts a reaction under the name that the post already has for the emoji', async () => {
    const ben = await openPlanning('ben');
    const {id} = ben.find('Monday is fine.');
    // Goes straight to the client, since `addReaction` would have sent the usual name "+1". Ada
    // enters afterwards, so her store has Ben's reaction when she picks a name.
    await ben.client.addReaction(getCurrentUserId(ben.getState()), id, 'thumbsup');
    const ada = await openPlanning('ada');
    await ada.dispatch(addReaction(id, '+1'));
    expect(await ada.getReactions('Monday is fine.')).toEqual(['thumbsup', 'thumbsup']);
    await ada.dispatch(addReaction(ada.find('I booked the large room.').id, 'thumbsup'));
    // Nobody has reacted to this post yet, so "thumbsup" turns into the usual name.
    expect(await ada.getReactions('I booked the large room.')).toEqual(['+1']);
    // Both choices are remembered under the usual name, which leaves one entry.
    expect(ada.getState().views.recentEmojis).toEqual(['+1']);
});

it('reacts to the newest post, not to the one before it, while it is being sent', async () => {
    const ada = await openPlanning('ada');
    await ada.send('Thursday?');
    chat.controls.hold('POST /posts');
    const sending = ada.send('Coffee or tea?');
    // Waits until the post is in its send queue, so that the reaction meets an unsent post and has
    // to wait for its id.
    await expect.poll(() => getRunningQueues(ada.services).size).toBe(1);
    const reacting = ada.dispatch(addReactionToLatestPost('coffee'));
    chat.controls.release('POST /posts');
    await Promise.all([sending, reacting]);
    expect(await ada.getReactions('Coffee or tea?')).toEqual(['coffee']);
    expect(await ada.getReactions('Thursday?')).toEqual([]);
});
