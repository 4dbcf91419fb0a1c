/*
 * Checks that the unread counts on the device match the server's while channels are viewed, marked
 * as unread, muted, joined and left. Ada and ben sign in once, with open websockets, and keep
 * their stores from test to test, so the order of tests and steps matters; the test of a late
 * event signs in a separate app. Messages are mostly created on the server and reach the apps as
 * events, while views go the other way as reports that nobody awaits. Both sides therefore agree
 * only after a while, and the checks poll or wait for the traffic to settle.
 */
import {expect, test, vi} from 'vitest';
import {loadChannelsForTeam} from '@/actions/channels/load_team_channels';
import {init as initWebSocket} from '@/actions/live/connection';
import {handleEvent} from '@/actions/live/events/handle_event';
import {setUnreadPost} from '@/actions/posts/mark_post_unread';
import {createPost as sendPost} from '@/actions/posts/send_post';
import {selectTeam} from '@/actions/teams/switch_team';
import {buildPreference, savePreferences} from '@/actions/users/preferences';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {getMyChannelsWithMembers, getMyChannelWithMember} from '@/store/selectors/channels/channel_lists';
import {getTeamUnread} from '@/store/selectors/teams';
import {byName} from '../../../server/chat/by_name';
import * as members from '../../../server/chat/rules/channels/channel_members';
import {countTeamUnread} from '../../../server/chat/rules/channels/reading';
import {createPost} from '../../../server/chat/rules/posts/posts';
import {startChat} from '../../../test/support/chat';
import {meanwhile} from '../../../test/support/meanwhile';
import {watchTraffic} from '../../../test/support/traffic';
import {updateChannelNotifyProps} from './channel_notifications';
import {joinChannel} from './join_channel';
import {leaveChannel} from './leave_channel';
import {getChannelAndMyMember} from './load_channel';
import {markChannelViewedAndRead} from './mark_channel_read';

const {chat, controls, signIn} = await startChat();
const {user, channel} = byName(chat);
const idOf = (name: string) => channel(name).id;
const alpha = channel('planning').team_id;

/**
 * One row per channel, built the same way for the device and the server. Unread is the total minus
 * what was read: 12 messages with 10 read give 2. The name comes first, so sorting the rows puts
 * both sides in the same order.
 */
const unreadIn = (channel: ChannelRecord, member: ChannelMemberRecord) => [
    channel.name,
    channel.total_msg_count - member.msg_count,
    channel.total_msg_count_root - member.msg_count_root,
    member.mention_count,
    member.mention_count_root,
];

/** A user with an open websocket, and the unread counts of the team Alpha in the store and on the server. */
async function open(username: string) {
    const app = await signIn(username);
    app.dispatch(selectTeam(alpha));
    await app.dispatch(loadChannelsForTeam(alpha));
    await app.dispatch(initWebSocket());
    const {id} = user(username);
    return {
        ...app,
        id,
        getUnread: () => {
            const {msg_count, msg_count_root, mention_count, mention_count_root} =
                getTeamUnread(app.getState(), alpha) ?? {};
            return {
                channels: getMyChannelsWithMembers(app.getState())
                    .map(({channel, member}) => unreadIn(channel, member))
                    .sort(),
                team: {team_id: alpha, msg_count, msg_count_root, mention_count, mention_count_root},
            };
        },
        getUnreadOnServer: () => ({
            channels: [...chat.db.channels.values()]
                .flatMap(channel => {
                    const member = chat.db.channelMembers.get(channel.id)?.get(id);
                    // Direct and group channels have an empty team id, and a team's load includes
                    // them, so they are counted here, too. Channels without a membership of the
                    // user are dropped.
                    return member && [alpha, ''].includes(channel.team_id) ? [unreadIn(channel, member)] : [];
                })
                .sort(),
            team: countTeamUnread(chat, user(username), alpha),
        }),
    };
}

const ada = await open('ada');
const ben = await open('ben');
/**
 * Creates the post on the server, past the author's app, so that both apps learn of it from
 * outside. Without `root_id`, it starts a thread of its own.
 */
const postMessage = (author: string, name: string, message: string, root_id = '') =>
    createPost(chat, user(author), {channel_id: idOf(name), message, root_id});

/** Switches from one channel to another. */
const enter = async (name: string) => {
    // The channel is selected first, as in the app. The second call resolves as soon as the store
    // is updated: the report to the server is still running then, and callers that need its effect
    // have to wait for it.
    ada.dispatch({type: 'SELECT_CHANNEL', data: idOf(name)});
    await ada.dispatch(markChannelViewedAndRead(idOf(name)));
};

test('views during a running request are merged into one follow-up request', async () => {
    const {settle, take} = watchTraffic(ben);
    ben.dispatch({type: 'SELECT_CHANNEL', data: idOf('planning')});
    // Lets the requests that the selection may cause finish and discards them, so that only the
    // views below are counted.
    await settle();
    take();
    for (let times = 0; times < 5; times++) {
        // Not awaited, so all five calls fall into the first request. The first starts a report,
        // the other four only flag it as outdated, and the flag leads to one more request: two in
        // all.
        ben.dispatch(markChannelViewedAndRead(idOf('planning')));
    }
    await settle();
    const view = 'POST /channels/members/me/view';
    expect(take().requests).toEqual([view, view]);
});

test('the unread counts are the same on the device and on the server', async () => {
    const root = postMessage('ada', 'planning', 'Who comes?');
    // Steps replace this post and read it when they run, so each one uses the latest value and not
    // the one from when the list was built.
    let mention = root;
    // These are posted before ada joins the channel, so that she later joins one with a history
    // that she has not read.
    for (const text of ['Once upon a time', 'there was a book', 'and nobody read it.']) {
        postMessage('ben', 'books', text);
    }
    const steps: Array<[string, () => unknown]> = [
        ['a message', () => postMessage('ben', 'planning', 'Me')],
        ['a reply with a mention', () => postMessage('ben', 'planning', 'I said so, @ada', root.id)],
        ['a mention', () => (mention = postMessage('ben', 'planning', '@ada?'))],
        ['a mention in another channel', () => postMessage('ben', 'budget', 'Is this right, @ada?')],
        ['ada reads the channel', () => enter('planning')],
        ['she marks the mention as unread', () => ada.dispatch(setUnreadPost(ada.id, mention.id))],
        [
            'she goes to another channel, where one mention waits',
            async () => {
                await enter('budget');
                // Entering budget has read its mention, so the one left is in planning, where she
                // marked it as unread. Leaving planning must not clear it. Equal zeros on both
                // sides would pass the general comparison, hence the number.
                expect(ada.getUnread().team.mention_count).toBe(1);
            },
        ],
        ['she comes back', () => enter('planning')],
        ['a message in another channel', () => (mention = postMessage('ben', 'budget', 'This is right, @ada.'))],
        ['a message in a third channel', () => postMessage('ben', 'off-topic', 'Nice weather.')],
        [
            'she mutes the other channel',
            () => ada.dispatch(updateChannelNotifyProps(ada.id, idOf('budget'), {mark_unread: 'mention'})),
        ],
        ['she reads the muted channel', () => enter('budget')],
        ['she marks its message as unread', () => ada.dispatch(setUnreadPost(ada.id, mention.id))],
        [
            'she marks a message as unread and leaves at once',
            async () => {
                await enter('planning');
                // Both start together, so the request that marks planning as unread is still open
                // while she switches away. A view of planning reported now would undo it.
                await Promise.all([ada.dispatch(setUnreadPost(ada.id, root.id)), enter('budget')]);
                // The message in off-topic accounts for one. More than one means that planning's
                // messages since `root` are unread as well.
                expect(ada.getUnread().team.msg_count).toBeGreaterThan(1);
            },
        ],
        [
            'she joins a channel with older messages',
            () => ada.dispatch(joinChannel(ada.id, {teamId: alpha, channelName: 'books'})),
        ],
        ['she reads it', () => enter('books')],
        ['she goes to another channel', () => enter('planning')],
        ['a message in the channel that she left open', () => postMessage('ben', 'books', 'Until @ada came.')],
        [
            'the server refuses to let her leave it',
            async () => {
                // A refused leave must keep the membership and its counts on the device. The next
                // step repeats the leave without a failure.
                controls.fail('DELETE /channels/:id/members/:user');
                expect((await ada.dispatch(leaveChannel(channel('books')))).error).toBeTruthy();
            },
        ],
        ['she leaves it', () => ada.dispatch(leaveChannel(channel('books')))],
        ['ben brings her back', () => members.joinChannel(chat, user('ada'), channel('books'), {by: user('ben')})],
        ['he takes her out', () => members.leaveChannel(chat, user('ada'), channel('books'), user('ben'))],
        [
            'she collapses threads',
            () =>
                ada.dispatch(
                    savePreferences(ada.id, [
                        buildPreference('display_settings', ada.id, 'collapsed_reply_threads', 'on'),
                    ]),
                ),
        ],
        ['a message in a channel that she has not seen', () => (mention = postMessage('ben', 'off-topic', 'Sunny.'))],
        ['a mention there', () => postMessage('ben', 'off-topic', 'Have you seen this, @ada?')],
        [
            'she replies in a thread without seeing the mention',
            async () => {
                // The server counts the whole channel as read when a message of the user arrives,
                // so the mention that she has not seen must become unread again. The reply goes to
                // the thread of "Sunny.", which `mention` holds by now.
                await ada.dispatch(
                    sendPost({channel_id: idOf('off-topic'), root_id: mention.id, message: 'Here, too'}),
                );
                // If the device and the server had both lost the mention, their counts would still
                // agree, so its presence is checked separately.
                expect(ada.getUnread().team.mention_count_root).toBe(1);
            },
        ],
    ];
    for (const [step, act] of steps) {
        await act();
        // Compares both apps, because a step by one user can change the counts of the other, and
        // the author of a message has counts as well. The step's name tells which one failed.
        const expectSameCounts = () => {
            for (const app of [ada, ben]) {
                expect(app.getUnread(), step).toEqual(app.getUnreadOnServer());
            }
        };
        // Events and reports are still on their way when a step returns, so the comparison is
        // repeated until it holds. The next step starts only then, from equal counts.
        await vi.waitFor(expectSameCounts, {timeout: 25_000});
    }
});

test('a post stays unread if its event arrives after newer counts', async () => {
    // This app opens no websocket, so the event of the second post can be delivered by hand, after
    // the counts that already include it.
    const {dispatch, getState} = await signIn('ada');
    await dispatch(loadChannelsForTeam(alpha));
    const own = postMessage('ada', 'off-topic', 'Anybody?');
    const post = postMessage('ben', 'off-topic', 'Yes.');
    await dispatch(getChannelAndMyMember(own.channel_id));
    // Sending a post marks everything before it as read.
    dispatch({type: 'CHANNEL_READ', data: {channelId: own.channel_id, until: own.create_at}});
    const countUnread = () => {
        const mine = getMyChannelWithMember(getState(), own.channel_id);
        return mine && mine.channel.total_msg_count - mine.member.msg_count;
    };
    // The fetched total contains both posts, and the reading has brought the difference to zero
    // although "Yes." is newer than `until`.
    expect(countUnread()).toBe(0);
    // The total must not grow again for a post that it includes, yet the post has to count as
    // unread: the result is one, not zero or two.
    dispatch(handleEvent({event: 'posted', data: {post: JSON.stringify(post)}}));
    await expect.poll(countUnread).toBe(1);
});

test('a channel that the user has left counts as read on the server although several requests fail', async () => {
    // Reads the server's membership, since the device shows the channel as read at once, whatever
    // happens to the requests.
    const countMentions = () => chat.db.channelMembers.get(idOf('planning'))?.get(ada.id)?.mention_count;
    await enter('budget');
    // Requests left over from before could otherwise use up the failures that are set below.
    await watchTraffic(ada).settle();
    postMessage('ben', 'planning', 'Are you there, @ada?');
    // The mention has to be on the device before she enters the channel, or its event could arrive
    // after the view and count as new.
    await expect.poll(() => getMyChannelWithMember(ada.getState(), idOf('planning'))?.member.mention_count).toBe(1);
    controls.fail('POST /channels/members/:id/view', 503, 2);
    controls.fail('GET /channels/:id', 503);
    await enter('planning');
    // She leaves while the report on planning may still be failing. Its retries have to go on for
    // a channel that is no longer open, until the server has the view.
    await enter('budget');
    await expect.poll(countMentions).toBe(0);
});

test.each([
    ['the answer gets lost', true],
    ['a post arrives in the next channel', false],
])('a mention in a channel that the user has just left stays unread when %s', async (_, isLost) => {
    const {settle} = watchTraffic(ada);
    const getMine = (name: string) => getMyChannelWithMember(ada.getState(), idOf(name));
    const getMentions = () => getMine('planning')?.member.mention_count;
    await enter('planning');
    await settle();
    const answered = new Promise<void>(resolve => {
        // Runs while the view request from entering budget is under way, when ada has already left
        // planning. It waits until both posts have reached her store, so that whatever follows the
        // request meets them there.
        const act = async () => {
            postMessage('ben', 'planning', 'One more thing, @ada!');
            const {create_at} = postMessage('ben', 'budget', 'Good morning');
            await expect.poll(getMentions).toBe(1);
            await expect.poll(() => getMine('budget')?.channel.last_post_at).toBe(create_at);
            resolve();
            if (isLost) {
                // `fetch` rejects with a `TypeError` when the network fails, so this looks like a
                // lost connection and not like an answer from the server. The request is then
                // tried again.
                throw new TypeError('The answer got lost.');
            }
        };
        // Set up only after the requests of entering planning have settled, so that it catches the
        // view sent for budget.
        meanwhile(ada, act, '/members/me/view');
    });
    await enter('budget');
    // The posts are known to have arrived here, so settling next covers a retry or follow-up
    // report that might wrongly clear the mention.
    await answered;
    await settle();
    const {mention_count} = chat.db.channelMembers.get(idOf('planning'))?.get(ada.id) ?? {};
    // The first number is the device's and the second the server's. Entering planning cleared the
    // earlier mentions, so exactly the new one remains on both.
    expect([getMentions(), mention_count]).toEqual([1, 1]);
});
