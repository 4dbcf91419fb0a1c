/*
 * Runs several signed-in apps against one chat server and checks that a user's store catches up
 * after events were missed. A typical test lets one user lose or delay the connection, changes
 * data as another user or directly on the server, reconnects, and polls the first user's store
 * until it matches. All tests share the server and its controls, so posts of earlier tests remain,
 * and unread counts are compared with a count taken at the start.
 */
import {afterEach, expect, it, vi} from 'vitest';
import {saveDraft} from '@/actions/drafts/save_draft';
import {deletePost} from '@/actions/posts/delete_post';
import {editPost} from '@/actions/posts/edit_post';
import {addReaction, removeReaction} from '@/actions/posts/react_to_post';
import {createPost} from '@/actions/posts/send_post';
import {Posts} from '@/model/posts/constants';
import {getAllChannels, getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentTeamId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import {byName} from '../../../server/chat/by_name';
import {leaveChannel} from '../../../server/chat/rules/channels/channel_members';
import {leaveTeam} from '../../../server/chat/rules/teams';
import {startChat} from '../../../test/support/chat';
import {connect} from '../../../test/support/connect';
import {enterChannel} from '../../../test/support/enter_channel';
import {close as closeWebSocket} from './close_connection';
import {init as initWebSocket} from './connection';
import {userTyping} from './typing';

const {chat: server, controls, signIn} = await startChat();
const {channel, team, user} = byName(server);

const isConnected = ({websocket}: GlobalState) => websocket.connected;

/** A connected user in the channel "planning". */
async function enter(username: string) {
    const app = await look(username);
    await connect(app);
    return app;
}

/** A signed-in user without a connection. */
async function look(username: string) {
    // The channel's content is requested here, before any socket exists. Changes made between this
    // and `connect` are therefore not reported by an event.
    const app = await enterChannel(await signIn(username), 'planning');
    return {
        ...app,
        say: (message: string, channelName = 'planning') =>
            app.dispatch(createPost({channel_id: channel(channelName).id, message})),
        /** The newest posts as the user sees them, each with its reactions. */
        see: (count: number) =>
            app
                .getMessages()
                .slice(0, count)
                .map(message => {
                    const {id, state} = app.find(message);
                    const reactions = app.getState().entities.posts.reactions.get(id) ?? {};
                    const names = Object.values(reactions).map(({emoji_name}) => emoji_name);
                    // A deleted post gives 'deleted' in place of its text. Others give the text
                    // followed by their emoji names, such as 'three tada'.
                    return state === Posts.POST_DELETED ? 'deleted' : [message, ...names].join(' ');
                }),
        /** The numbers of unread posts and mentions in a channel. */
        getUnread: (channelName: string) => {
            const {id} = channel(channelName);
            const member = getMyChannelMember(app.getState(), id);
            const total = getAllChannels(app.getState())[id]?.total_msg_count ?? 0;
            // Unread posts are the channel's total less those the member has read: 12 in total and
            // 10 read give 2. Without a membership, all posts count as unread and the mentions are
            // undefined.
            return [total - (member?.msg_count ?? 0), member?.mention_count];
        },
    };
}

type App = Awaited<ReturnType<typeof enter>>;

/** How a user loses the connection, and reconnects. */
interface Outage {
    begin: (app: App) => void;
    end: (app: App) => void;
}

const lostConnection: Outage = {
    begin: () => {
        // Refusal comes before the drop, or the client could reconnect at once and miss nothing.
        // The dropped user is fixed, so this outage only suits tests in which ada loses the
        // connection.
        controls.refuseSockets(true);
        controls.dropSockets('ada');
    },
    end: () => controls.refuseSockets(false),
};

const unstableNetwork: Outage = {
    begin: lostConnection.begin,
    end: app => {
        // Set before sockets are accepted again, so that the failure is already in place when the
        // app reconnects and loads what it missed.
        controls.fail('GET /users/:id/teams/unread');
        lostConnection.end(app);
    },
};

const hiddenApp: Outage = {
    // Passing true marks a resync as due. The next `init` then reloads what has changed, unless
    // the socket can resume.
    begin: app => app.dispatch(closeWebSocket(true)),
    end: app => app.dispatch(initWebSocket()),
};

const refuseResuming = () => controls.refuseResuming(true);
const disableReliableMode = () => controls.changeConfig({EnableReliableWebSockets: 'false'});

// The server outlives each test, so a changed setting would carry over into the next one.
afterEach(() => {
    controls.refuseResuming(false);
    controls.changeConfig({EnableReliableWebSockets: 'true'});
});

it.each<[string, string, Outage, () => void]>([
    ['an unstable network', 'keeps no events', unstableNetwork, disableReliableMode],
    ['a lost connection', 'keeps the missed events', lostConnection, () => {}],
    ['a lost connection', 'has forgotten the connection', lostConnection, refuseResuming],
    ['a lost connection', 'keeps no events', lostConnection, disableReliableMode],
    ['time in the background', 'keeps the missed events', hiddenApp, () => {}],
    ['time in the background', 'keeps no events', hiddenApp, disableReliableMode],
])('shows the right posts after %s when the server %s', async (_outage, _server, outage, prepare) => {
    // Has to run before the users enter, so that they sign in and connect with the changed setting
    // already in force.
    prepare();
    const [ada, ben] = [await enter('ada'), await enter('ben')];
    const [posts = 0, mentions = 0] = ada.getUnread('budget');
    for (const message of ['one', 'two', 'three']) {
        await ben.say(message);
    }
    await ben.dispatch(addReaction(ben.find('three').id, 'tada'));
    // Ada must hold all three posts and the reaction before the outage. Otherwise the later edit,
    // deletion and reactions would not test whether outdated copies are corrected.
    await expect.poll(() => ada.see(3)).toEqual(['three tada', 'two', 'one']);

    outage.begin(ada);
    // Without this wait, the next changes could still reach ada as ordinary events.
    await ada.until(state => !isConnected(state));
    await ben.say('four');
    await ben.dispatch(editPost({...ben.find('one'), message: 'one, at last'}));
    await ben.dispatch(deletePost(ben.find('two')));
    await ben.dispatch(removeReaction(ben.find('three').id, 'tada'));
    await ben.dispatch(addReaction(ben.find('three').id, 'eyes'));
    await ben.say('Numbers', 'budget');
    await ben.say('@ada please look', 'budget');
    outage.end(ada);
    await ada.until(isConnected);
    // Sent once ada is connected again, so it arrives live. The missed posts must still turn up
    // behind it, with no gap.
    await ben.say('five');

    // Newest first. The edited post keeps its old place, and 'three' has swapped tada for eyes.
    await expect.poll(() => ada.see(5)).toEqual(['five', 'four', 'three eyes', 'deleted', 'one, at last']);
    // Both budget posts are unread but only one mentions ada: from 3 unread and 1 mention, the
    // result is 5 and 2.
    await expect.poll(() => ada.getUnread('budget')).toEqual([posts + 2, mentions + 1]);
});

it('loads what has changed between the first responses and the first event', async () => {
    const [ada, ben] = [await look('ada'), await enter('ben')];
    const [posts = 0, mentions = 0] = ada.getUnread('budget');
    await ben.say('early');
    await ben.say('@ada good morning', 'budget');
    await connect(ada);
    await expect.poll(() => ada.see(1)).toEqual(['early']);
    await expect.poll(() => ada.getUnread('budget')).toEqual([posts + 1, mentions + 1]);
});

it('loads what has changed since it was closed before the first event', async () => {
    const [ada, ben] = [await look('ada'), await enter('ben')];
    const [posts = 0, mentions = 0] = ada.getUnread('budget');
    // Nothing is awaited between `init` and the close, so the first connection ends before it can
    // deliver an event.
    ada.dispatch(initWebSocket());
    hiddenApp.begin(ada);
    await ben.say('unseen');
    await ben.say('@ada are you there?', 'budget');
    hiddenApp.end(ada);
    await expect.poll(() => ada.see(1)).toEqual(['unseen']);
    await expect.poll(() => ada.getUnread('budget')).toEqual([posts + 1, mentions + 1]);
});

it('handles the events of a channel in their order, even if one takes long', async () => {
    const [ada, gil] = [await enter('ada'), await enter('gil')];
    // Ada's store forgets gil, so that handling his post has to request his profile, which the
    // next line slows down. If the deletion overtook the post, 'a slip' would be stored afterwards
    // and stay visible.
    ada.dispatch({type: 'PROFILE_NO_LONGER_VISIBLE', data: {user_id: gil.getState().entities.users.currentUserId}});
    controls.delay('POST /users/ids', 100);
    await gil.say('a slip');
    await gil.dispatch(deletePost(gil.find('a slip')));
    await gil.say('much better');
    await expect.poll(() => ada.see(2)).toEqual(['much better', 'deleted']);
});

it('shows a user as typing until they stop, also after their clock was set back', async () => {
    // Longer than the store may wait before it notifies subscribers of events.
    controls.changeConfig({TimeBetweenUserTypingUpdatesMilliseconds: '200'});
    const [ada, gil] = [await enter('ada'), await enter('gil')];
    const isTyping = () => ada.channelId in ada.getState().entities.typing;
    const seen: boolean[] = [];
    // 25 key presses 20 ms apart take at least 500 ms, more than two of the 200 ms intervals. The
    // typing state must therefore be renewed while the user goes on.
    for (let key = 0; key < 25; key++) {
        gil.dispatch(userTyping(gil.channelId, ''));
        await new Promise(resolve => setTimeout(resolve, 20));
        seen.push(isTyping());
    }
    // Samples from before the first event arrived are skipped. If none is true, `indexOf` gives -1
    // and the slice holds only the last sample, false, so the test fails as it should.
    expect(seen.slice(seen.indexOf(true))).not.toContain(false);
    await ada.until(() => !isTyping());
    // Only the next reading of the clock gives 0, far before the time of the last typing event.
    // The new event must be sent all the same.
    const clock = vi.spyOn(Date, 'now').mockReturnValueOnce(0);
    gil.dispatch(userTyping(gil.channelId, ''));
    clock.mockRestore();
    await ada.until(isTyping);
});

// The removals are wrapped in functions because they must happen during the outage, not when the
// table is built.
it.each([
    ['channel', 'Planning', 'header', () => leaveChannel(server, user('ada'), channel('planning'), user('ben'))],
    ['team', 'Alpha', 'message', () => leaveTeam(server, user('ada'), team('alpha'))],
])(
    'opens another %s and tells the user if they were removed from %s during an outage while writing a %s',
    async (place, channelName, text, takeOut) => {
        // The server won't send the missed events again, so the app has to find out about the
        // removal from its resync.
        refuseResuming();
        const ada = await enter('ada');
        // Unsent text is what makes the sudden change of screen worth explaining. One case has a
        // message draft, the other an edited channel header.
        if (text === 'message') {
            ada.dispatch(saveDraft(ada, 'Only for you'));
        } else {
            const formId = `edit_channel ${ada.channelId}`;
            ada.dispatch({type: 'FORM_TEXTS_CHANGED', formId, texts: {header: 'Only for us'}});
        }
        // Subscribed before the outage, since the event may fire before the test gets to wait for
        // it.
        const left = new Promise<void>(resolve => ada.events.on('switch_to_default_channel', () => resolve()));
        lostConnection.begin(ada);
        await ada.until(state => !isConnected(state));
        takeOut();
        lostConnection.end(ada);
        await (place === 'team' ? ada.until(state => getCurrentTeamId(state) === team('beta').id) : left);
        // Matching against an array also checks its length, so the user must be told exactly once.
        expect(ada.told).toMatchObject([{values: {channelName}}]);
    },
);

it('offers to join a team if the user was removed from the only one while the app connected', async () => {
    const gil = await look('gil');
    const onNoTeams = vi.fn();
    gil.events.on('NAVIGATION_NO_TEAMS', onNoTeams);
    // Happens after gil's first requests but before he connects, so his store still lists the
    // team.
    leaveTeam(server, user('gil'), team('alpha'));
    await connect(gil);
    await expect.poll(() => onNoTeams.mock.calls.length).toBe(1);
    expect(getCurrentTeamId(gil.getState())).toBe('');
});

it('signs the user out when the server refuses the connection because the session has expired', async () => {
    const ben = await enter('ben');
    const onReset = vi.fn();
    ben.events.on('NAVIGATION_RESET', onReset);
    controls.endSessions('ben');
    // The refused socket leads to an ordinary request, and the failure of that request signs ben
    // out with this text.
    await expect.poll(() => onReset.mock.calls).toEqual([['Invalid or expired session, please login again.']]);
});
