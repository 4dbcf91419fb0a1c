/*
 * Follows links to posts in a private channel, from the thread request to the joined channel, and
 * checks the memberships on the server as well as the returned outcome. `follow` creates a team
 * and channel for each link, so Ada starts outside both. It also focuses the post, because
 * `loadLinkedPost` joins a channel only while its post is still the focused one.
 */
import {expect, it, vi} from 'vitest';
import {createChannel} from '../../../../server/chat/rules/channels/channels';
import {createPost} from '../../../../server/chat/rules/posts/posts';
import {createTeam} from '../../../../server/chat/rules/teams';
import {getUserByUsername} from '../../../../server/chat/rules/users/users';
import {startChat} from '../../../../test/support/chat';
import {openTeam} from '../../../../test/support/open_team';
import {selectFocusedPostId} from '../select_post';
import {loadLinkedPost} from './load_linked_post';

const chat = await startChat();
const {controls} = chat;
const {teamMembers, channelMembers} = chat.chat.db;
const cleo = getUserByUsername(chat.chat, 'cleo');
const ada = getUserByUsername(chat.chat, 'ada');

/** Creates a post in a private channel, in a team that Ada is not in, and opens a link to it. */
async function follow(name: string) {
    const {id: team_id} = createTeam(chat.chat, cleo, {name, display_name: name});
    const room = createChannel(chat.chat, cleo, {team_id, type: 'P', name: `${name}-room`, display_name: name});
    const {id} = createPost(chat.chat, cleo, {channel_id: room.id, message: 'Here.'});
    const app = await openTeam(chat, 'ada');
    app.dispatch(selectFocusedPostId(id));
    const ask = vi.fn(async () => true);
    // Consents to joining by default. A test that declines changes the answer before it calls
    // `reach`.
    app.services.ask = ask;
    return {
        ...app,
        ask,
        id,
        reach: () => app.dispatch(loadLinkedPost(id, name)),
        /** Whether Ada is in the team and in the channel. */
        isIn: () => [teamMembers.get(team_id)?.has(ada.id), channelMembers.get(room.id)?.has(ada.id)],
    };
}

it('joins the team and the private channel of a linked post', async () => {
    const link = await follow('oak');
    expect(await link.reach()).toEqual({data: 'reached'});
    expect(link.isIn()).toEqual([true, true]);
});

it('leaves the team again if the user declines or has closed the link', async () => {
    const declined = await follow('elm');
    declined.ask.mockResolvedValue(false);
    expect(await declined.reach()).toEqual({data: 'declined'});
    expect(declined.isIn()).toEqual([false, false]);

    const closed = await follow('ash');
    // The focused post is compared only after the channel has arrived. Holding that answer ensures
    // that the link is closed by then, so the user isn't asked, and the team just joined is left.
    controls.hold('GET /channels/:id');
    const reaching = closed.reach();
    closed.dispatch(selectFocusedPostId(''));
    controls.release('GET /channels/:id');
    expect(await reaching).toEqual({data: 'declined'});
    expect(closed.ask).not.toHaveBeenCalled();
    expect(closed.isIn()).toEqual([false, false]);
});

it('returns an error only if the server did not answer', async () => {
    const link = await follow('fir');
    // A 404 is a permanent error and means `hidden`. A cut-off answer or a 503 says nothing about
    // the post, so the error itself is returned.
    controls.fail('GET /posts/:id/thread', 404);
    expect(await link.reach()).toEqual({data: 'hidden'});
    controls.truncateAnswer('GET /posts/:id/thread', 4);
    expect((await link.reach()).error).toBeTruthy();
    controls.fail('GET /posts/:id/thread', 503);
    expect((await link.reach()).error).toBeTruthy();
});
