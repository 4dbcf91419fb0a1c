/*
 * Follows links to a post in a private channel of a team that the user is not in, and checks the
 * outcome of `reachPost` and the memberships that remain. `follow` sets up a new team, channel and
 * post on the shared server for each link and opens Ada's app on it. Memberships are read from the
 * server's own tables, so a change in the store alone would not pass.
 */
import {expect, it, vi} from 'vitest';
import {createChannel} from '../../../server/chat/rules/channels/channels';
import {createPost} from '../../../server/chat/rules/posts/posts';
import {createTeam} from '../../../server/chat/rules/teams';
import {userNamed} from '../../../server/chat/rules/users/users';
import {startChat} from '../../../test/support/chat';
import {openTeam} from '../../../test/support/open_team';
import {reachPost} from './reach_post';
import {selectFocusedPostId} from './select_post';

const chat = await startChat();
const {controls} = chat;
const {teamMembers, channelMembers} = chat.chat.db;
const cleo = userNamed(chat.chat, 'cleo');
const ada = userNamed(chat.chat, 'ada');

/** A post in a private channel of a team that Ada is not in, and Ada, who has pressed a link to it. */
async function follow(name: string) {
    const {id: team_id} = createTeam(chat.chat, cleo, {name, display_name: name});
    const room = createChannel(chat.chat, cleo, {team_id, type: 'P', name: `${name}-room`, display_name: name});
    const {id} = createPost(chat.chat, cleo, {channel_id: room.id, message: 'Here.'});
    const app = await openTeam(chat, 'ada');
    // `reachPost` asks the user only while this post is the focused one. Without this step it
    // would end as declined.
    app.dispatch(selectFocusedPostId(id));
    // Agrees to every question unless a test sets another answer.
    const ask = vi.fn(async () => true);
    app.services.ask = ask;
    return {
        ...app,
        ask,
        id,
        reach: () => app.dispatch(reachPost(id, name)),
        /** In the team, and in the channel. */
        isIn: () => [teamMembers.get(team_id)?.has(ada.id), channelMembers.get(room.id)?.has(ada.id)],
    };
}

it('brings the user into the team and the private channel of a linked post', async () => {
    const link = await follow('oak');
    expect(await link.reach()).toEqual({data: 'reached'});
    expect(link.isIn()).toEqual([true, true]);
});

it('leaves no trace in the team when the user declines, or has closed the link before the question', async () => {
    const declined = await follow('elm');
    declined.ask.mockResolvedValue(false);
    expect(await declined.reach()).toEqual({data: 'declined'});
    // The team is joined before the question comes, so declining has to take Ada out of it again.
    expect(declined.isIn()).toEqual([false, false]);

    const closed = await follow('ash');
    // Holds `reachPost` back at its last request before the question, so the link is closed by the
    // time the channel arrives.
    controls.hold('GET /channels/:id');
    const reaching = closed.reach();
    closed.dispatch(selectFocusedPostId(''));
    controls.release('GET /channels/:id');
    expect(await reaching).toEqual({data: 'declined'});
    expect(closed.ask).not.toHaveBeenCalled();
    expect(closed.isIn()).toEqual([false, false]);
});

it('tells a post that is not there from a server that is not', async () => {
    const link = await follow('fir');
    controls.fail('GET /posts/:id/thread', 404);
    // A hidden post ends the attempt before the team is entered, so the same link can be tried
    // again below.
    expect(await link.reach()).toEqual({data: 'hidden'});
    controls.breakOff('GET /posts/:id/thread', 4);
    expect((await link.reach()).error).toBeTruthy();
    // A 503 comes from a server too, but doesn't say whether the post exists, so the result is an
    // error and not `hidden`.
    controls.fail('GET /posts/:id/thread', 503);
    expect((await link.reach()).error).toBeTruthy();
});
