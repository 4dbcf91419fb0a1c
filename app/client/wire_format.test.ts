import {readFileSync} from 'node:fs';
import {SocketState} from '@platform/websocket';
import {expect, it} from 'vitest';
import {loadChannelsForTeam} from '@/actions/channels/load_team_channels';
import {handleSelectChannel} from '@/actions/channels/switch_channel';
import {sendDraft} from '@/actions/drafts/send_draft';
import {init} from '@/actions/live/connection';
import {setUnreadPost} from '@/actions/posts/mark_post_unread';
import {flagPost} from '@/actions/posts/save_post';
import {login} from '@/actions/session/login';
import {selectTeam} from '@/actions/teams/switch_team';
import {Permissions} from '@/model/roles/permissions';
import {getNewMessages, getUnreads} from '@/store/selectors/channels/unread_counts';
import {getCurrentTeamId} from '@/store/selectors/current';
import {makePreparePostIdsForPostList} from '@/store/selectors/posts/post_list';
import {getPostIdsInChannel} from '@/store/selectors/posts/posts';
import {getMySortedTeamIds, getTeamUrl} from '@/store/selectors/teams';
import {getThreadLastViewedAt} from '@/store/selectors/threads';
import {haveIChannelPermission} from '@/store/selectors/users/roles';
import type {GlobalState} from '@/store/state';
import {describeAll} from '../../test/support/describe_state';
import {openApp} from '../../test/support/test_app';
import {WebSocketClient} from './websocket_client';

/*
 * The bundled server shares the app's types. If somebody renames a field, the tests with that server still pass, but
 * real servers no longer understand the app. wire_format.json has the names that real servers use. It is read as a
 * file, so that an editor doesn't rename them together with the types.
 *
 * `answers` and `requests` are listed by method and path. `SHOWN` has what the screens show after the answers and `events`.
 */
const {answers, events, requests} = JSON.parse(readFileSync(new URL('wire_format.json', import.meta.url), 'utf8'));

const listItems = makePreparePostIdsForPostList();

/** Reads what the screens show. */
function describeScreens(state: GlobalState) {
    const planning = getNewMessages(state, 'planning');
    return {
        ...describeAll(state),
        teams: getMySortedTeamIds(state),
        teamUrl: getTeamUrl(state, getCurrentTeamId(state)),
        allUnread: getUnreads(state),
        newMessages: {planning, direct: getNewMessages(state, 'direct')},
        list: listItems(state, getPostIdsInChannel(state, 'planning') ?? [], planning.viewedAt, true),
        canPost: haveIChannelPermission(state, {channel: 'planning', permission: Permissions.CREATE_POST}),
        threadViewedAt: getThreadLastViewedAt(state, 'question'),
    };
}

/** The expected values of `describeScreens`, with one entry for each event. An entry leaves out what has not changed. */
const SHOWN = [
    {
        teams: ['garden', 'kitchen'],
        teamUrl: 'https://chat.example.org/garden',
        categories: [['Work', 'Ben Ortiz'], ['Channels']],
        unread: {Planning: {messages: 1, mentions: 2}, 'Ben Ortiz': {isMuted: true}},
        badges: [103, 100, 2],
        allUnread: {messageCount: 202, mentionCount: 103},
        posts: {
            Planning: ['ben: Anybody?, edited, pinned, ada :tada:', 'ben: Who waters the plants?, 3 replies of ada'],
        },
        list: ['answer', 'start-of-new-messages', 'question', 'date-1000'],
        canPost: true,
        threads: {
            unread: 1,
            mentions: 1,
            list: ['ben: Who waters the plants?, 3 replies of ada, unread: 2, mentions: 1'],
        },
        threadViewedAt: 2500,
    },
    // Ada has marked a post of Ben as unread.
    {newMessages: {direct: {viewedAt: 500, count: 2}}, unread: {'Ben Ortiz': {mentions: 1}}},
    // Ben has mentioned her in a new post.
    {
        posts: {Planning: expect.arrayContaining(['ben: It rains.'])},
        newMessages: {planning: {viewedAt: 2000, count: 2}},
        unread: {Planning: {mentions: 3}},
    },
    // She has turned off collapsed threads. Now, replies count in their channel.
    {
        newMessages: {planning: {count: 6}, direct: {count: 3}},
        unread: {Planning: {mentions: 4}, 'Ben Ortiz': {mentions: 2}},
        allUnread: {messageCount: 401, mentionCount: 306},
    },
];

it('understands a real server, and sends what it expects', async () => {
    const app = await openApp('https://chat.example.org');
    const sent: Record<string, unknown> = {};
    app.client.environment.fetch = async (url, {method, body}) => {
        const request = `${method?.toUpperCase()} ${new URL(url).pathname}`;
        // The temporary id of a post contains the current time.
        sent[request] = body && JSON.parse(String(body).replaceAll(/\d{13}/g, '0'));
        const status = request in answers ? 200 : 404;
        return Response.json(answers[request] ?? {}, {status, headers: {Token: 'session'}});
    };
    let receive = (_message: string) => {};
    app.services.webSocket = new WebSocketClient((_url, {onOpen, onMessage}) => {
        receive = onMessage;
        setTimeout(onOpen);
        const send = (message: unknown) => {
            sent.websocket = JSON.parse(String(message));
        };
        return {readyState: SocketState.OPEN, send, close: () => {}};
    });

    await app.dispatch(login('ada', 'secret'));
    app.dispatch(selectTeam('garden'));
    await app.dispatch(loadChannelsForTeam('garden'));
    await app.dispatch(init());
    expect(SHOWN).toHaveLength(events.length);
    for (const [index, shown] of SHOWN.entries()) {
        receive(JSON.stringify(events[index]));
        await expect.poll(() => describeScreens(app.getState())).toMatchObject(shown);
    }

    app.dispatch(handleSelectChannel('planning'));
    app.dispatch(sendDraft({channelId: 'planning', rootId: 'question'}, 'Thank you!'));
    app.dispatch(flagPost('answer'));
    app.dispatch(setUnreadPost('ada', 'answer'));
    await expect.poll(() => sent).toMatchObject(requests);
});
