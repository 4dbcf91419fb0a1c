/*
 * Checks that the stored unread counts of the team beta follow what happens on the server while
 * ada's app has another team open or switches between the two. Events, slow responses and
 * reconnects overlap on purpose, since a count can get lost or be added twice there. The tests
 * share one server and one user, so unread mentions carry over: the first two tests end at 0, the
 * third relies on that, and the later ones compare with the count they start from.
 */
import {setTimeout as sleep} from 'node:timers/promises';
import {expect, it} from 'vitest';
import {loadMe} from '@/actions/session/load_me';
import {getTeamMemberships} from '@/store/selectors/teams';
import {byName} from '../../../server/chat/by_name';
import {joinChannel, leaveChannel} from '../../../server/chat/rules/channels/channel_members';
import {archiveChannel, createChannel, restoreChannel} from '../../../server/chat/rules/channels/channels';
import {viewChannel} from '../../../server/chat/rules/channels/reading';
import {createPost} from '../../../server/chat/rules/posts/posts';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {meanwhile} from '../../../test/support/meanwhile';
import {openTeam} from '../../../test/support/open_team';
import {teamChannels} from './open_team';
import {handleTeamChange} from './switch_team';

const server = await startChat();
const {chat} = server;
const {user, team} = byName(chat);
const [ada, ben] = [user('ada'), user('ben')];
const beta = team('beta').id;

it.each<
    [
        string,
        (postMessage: (author: typeof ben, message: string) => void, read: () => void) => unknown,
        mentions: number,
    ]
>([
    [
        'several mentions arrive in a burst',
        postMessage => ['1', '2', '3'].map(word => postMessage(ben, `${word} @ada`)),
        3,
    ],
    [
        'the user reads a part of them on another device',
        (postMessage, read) => {
            // One mention is read before the other arrives, so 2 sent leave 1.
            postMessage(ben, '@ada, hello');
            read();
            postMessage(ben, '@ada?');
        },
        1,
    ],
    [
        'the user answers on another device',
        postMessage => {
            // Answering counts as reading the channel, so the mention before it is no longer
            // unread.
            postMessage(ben, '@ada, hello');
            postMessage(ada, 'Yes?');
        },
        0,
    ],
])('updates the unread counts of another team when %s', async (_how, happen, mentions) => {
    // The expected count is part of the name, so the rows get the separate channels c3, c1 and c0.
    const channel = createChannel(chat, ada, {team_id: beta, type: 'O', name: `c${mentions}`, display_name: 'New'});
    const app = await openTeam(server, 'ada');
    await connect(app);
    const {environment} = app.client;
    const {fetch = globalThis.fetch} = environment;
    // Delays each request by 20 ms, so that further messages can arrive while the app is still
    // waiting for an answer.
    environment.fetch = async (...request) => {
        await sleep(20);
        return fetch(...request);
    };
    const countMentions = () => getTeamMemberships(app.getState())[beta]?.mention_count;
    await happen(
        (author, message) => createPost(chat, author, {channel_id: channel.id, message}),
        () => viewChannel(chat, ada, channel),
    );
    await app.settle();
    await expect.poll(countMentions).toBe(mentions);
    // Leaves no mention unread, as the next row and the next test count from 0.
    viewChannel(chat, ada, channel);
    await expect.poll(countMentions).toBe(0);
});

/**
 * Leaves ada one unread mention in a new private channel of beta. Ben joins it first, as he writes
 * the message. Each call in the tests passes a different name.
 */
const createMention = (name: string) => {
    const channel = createChannel(chat, ada, {team_id: beta, type: 'P', name, display_name: name});
    joinChannel(chat, ben, channel, {by: ada});
    createPost(chat, ben, {channel_id: channel.id, message: '@ada'});
    return channel;
};

it('updates the unread counts of another team when a channel is archived, or the user is removed or added', async () => {
    const [archived, lost] = [createMention('archived'), createMention('lost')];
    const app = await openTeam(server, 'ada');
    await connect(app);
    const countMentions = () => getTeamMemberships(app.getState())[beta]?.mention_count;
    expect(countMentions()).toBe(2);
    archiveChannel(chat, ada, archived);
    await expect.poll(countMentions).toBe(1);
    restoreChannel(chat, ada, archived);
    await expect.poll(countMentions).toBe(2);
    // Only the mention in `archived` is left, so 2 becomes 1.
    leaveChannel(chat, ada, lost, ben);
    await expect.poll(countMentions).toBe(1);
    const countMessages = () => getTeamMemberships(app.getState())[beta]?.msg_count ?? 0;
    const before = countMessages();
    // Ada's return raises the message count but not the mentions: reading `archived` alone then
    // brings those to 0.
    joinChannel(chat, ada, lost, {by: ben});
    await expect.poll(countMessages).toBeGreaterThan(before);
    viewChannel(chat, ada, archived);
    await expect.poll(countMentions).toBe(0);
});

it('keeps the unread counts of a team that the user leaves before its channels are loaded', async () => {
    const {dispatch, getState, teamId} = await openTeam(server, 'ada');
    await dispatch(handleTeamChange(beta));
    await dispatch(teamChannels(beta).run);
    await dispatch(handleTeamChange(teamId));
    createMention('unseen');

    // Not awaited, so that the team is opened and left again while its channels still load. The
    // channels stored before lack `unseen`, so a count made from them on leaving would miss its
    // mention.
    const loading = dispatch(teamChannels(beta).run);
    await dispatch(handleTeamChange(beta));
    await dispatch(handleTeamChange(teamId));
    await loading;
    await expect.poll(() => getTeamMemberships(getState())[beta]?.mention_count).toBe(1);
});

it('counts a mention in another team that arrives while the app connects or loads what it has missed', async () => {
    const app = await openTeam(server, 'ada');
    const countMentions = () => getTeamMemberships(app.getState())[beta]?.mention_count ?? 0;
    const before = countMentions();
    // Comes after the team was loaded and before the app is connected, so the app has to catch up
    // on it.
    createMention('early');
    await connect(app);
    await expect.poll(countMentions).toBe(before + 1);

    await app.settle();
    // Discards the requests recorded so far, so that the poll below finds only those made since.
    app.take();
    const members = 'GET /users/:id/teams/:id/channels/members';
    server.controls.changeConfig({EnableReliableWebSockets: 'false'});
    server.controls.hold(members);
    server.controls.dropSockets('ada');
    await expect.poll(() => app.take().requests).toContain('GET /users/me/teams/:id/channels/members');
    // The request for the members is under way but held, so this mention is counted first. The
    // answer, once released, must neither undo nor repeat it: the count stays at `before + 2`.
    createMention('late');
    await expect.poll(countMentions).toBe(before + 2);
    server.controls.release(members);
    await app.settle();
    await expect.poll(countMentions).toBe(before + 2);
});

it('counts a mention in another team that arrives while the user is loaded', async () => {
    const app = await openTeam(server, 'ada');
    const countMentions = () => getTeamMemberships(app.getState())[beta]?.mention_count ?? 0;
    await connect(app);
    await app.settle();
    const before = countMentions();
    // Resolves only when the mention has been counted in the store, not merely sent.
    const receiveMention = () => {
        createMention('meanwhile');
        return app.until(() => countMentions() > before);
    };
    // Places the mention in the middle of the load, at the request for the unread counts. It must
    // be counted exactly once, whether the event or the response brings it.
    meanwhile(app, receiveMention, '/teams/unread');
    await app.dispatch(loadMe());
    await expect.poll(countMentions).toBe(before + 1);
});
