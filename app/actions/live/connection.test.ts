import {afterEach, expect, it, vi} from 'vitest';
import {createPost} from '@/actions/posts/create_post';
import {deletePost} from '@/actions/posts/delete_post';
import {editPost} from '@/actions/posts/edit_post';
import {addReaction, removeReaction} from '@/actions/posts/react_to_post';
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
import {close} from './close';
import {init} from './connection';
import {userTyping} from './typing';

const {chat: server, controls, signIn} = await startChat();
const {channel, team, user} = byName(server);

const isConnected = ({websocket}: GlobalState) => websocket.connected;

/** A user in the channel "planning", who hears what happens there. */
async function enter(username: string) {
    const app = await look(username);
    await connect(app);
    return app;
}

/** The same, before there is a connection that would tell of anything. */
async function look(username: string) {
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
                    return state === Posts.POST_DELETED ? 'deleted' : [message, ...names].join(' ');
                }),
        /** How many posts of a channel wait to be read, and how many mentions. */
        getUnread: (channelName: string) => {
            const {id} = channel(channelName);
            const member = getMyChannelMember(app.getState(), id);
            const total = getAllChannels(app.getState())[id]?.total_msg_count ?? 0;
            return [total - (member?.msg_count ?? 0), member?.mention_count];
        },
    };
}

type App = Awaited<ReturnType<typeof enter>>;

/** How a user loses the connection, and gets one again. */
interface Outage {
    begin: (app: App) => void;
    end: (app: App) => void;
}

const brokenLine: Outage = {
    begin: () => {
        controls.refuseSockets(true);
        controls.dropSockets('ada');
    },
    end: () => controls.refuseSockets(false),
};

const shakyLine: Outage = {
    begin: brokenLine.begin,
    end: app => {
        controls.fail('GET /users/:id/teams/unread');
        brokenLine.end(app);
    },
};

const hiddenApp: Outage = {
    begin: app => app.dispatch(close(true)),
    end: app => app.dispatch(init()),
};

const keeping = () => {};
const forgetting = () => controls.refuseResuming(true);
const keepingNothing = () => controls.changeConfig({EnableReliableWebSockets: 'false'});

afterEach(() => {
    controls.refuseResuming(false);
    controls.changeConfig({EnableReliableWebSockets: 'true'});
});

it.each<[string, string, Outage, () => void]>([
    ['a shaky line', 'never keeps anything', shakyLine, keepingNothing],
    ['a broken line', 'keeps what was missed', brokenLine, keeping],
    ['a broken line', 'has forgotten the connection', brokenLine, forgetting],
    ['a broken line', 'never keeps anything', brokenLine, keepingNothing],
    ['time in the background', 'keeps what was missed', hiddenApp, keeping],
    ['time in the background', 'never keeps anything', hiddenApp, keepingNothing],
])('loses, doubles and mixes up nothing by %s when the server %s', async (_outage, _server, outage, prepare) => {
    prepare();
    const [ada, ben] = [await enter('ada'), await enter('ben')];
    const [posts = 0, mentions = 0] = ada.getUnread('budget');
    for (const message of ['one', 'two', 'three']) {
        await ben.say(message);
    }
    await ben.dispatch(addReaction(ben.find('three').id, 'tada'));
    await vi.waitFor(() => expect(ada.see(3)).toEqual(['three tada', 'two', 'one']));

    outage.begin(ada);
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
    await ben.say('five');

    await vi.waitFor(
        () => {
            expect(ada.see(5)).toEqual(['five', 'four', 'three eyes', 'deleted', 'one, at last']);
            expect(ada.getUnread('budget')).toEqual([posts + 2, mentions + 1]);
        },
        {timeout: 5000},
    );
});

it('learns what happened after the first answers and before the first event', async () => {
    const [ada, ben] = [await look('ada'), await enter('ben')];
    const [posts = 0, mentions = 0] = ada.getUnread('budget');
    await ben.say('early');
    await ben.say('@ada good morning', 'budget');
    await connect(ada);
    await vi.waitFor(() => {
        expect(ada.see(1)).toEqual(['early']);
        expect(ada.getUnread('budget')).toEqual([posts + 1, mentions + 1]);
    });
});

it('takes in the events of a channel in their order, however long one takes', async () => {
    const [ada, gil] = [await enter('ada'), await enter('gil')];
    ada.dispatch({type: 'PROFILE_NO_LONGER_VISIBLE', data: {user_id: gil.getState().entities.users.currentUserId}});
    controls.delay('POST /users/ids', 100);
    await gil.say('a slip');
    await gil.dispatch(deletePost(gil.find('a slip')));
    await gil.say('much better');
    await vi.waitFor(() => expect(ada.see(2)).toEqual(['much better', 'deleted']));
});

it('shows who is writing, for as long as they write', async () => {
    controls.changeConfig({TimeBetweenUserTypingUpdatesMilliseconds: '50'});
    const [ada, gil] = [await enter('ada'), await enter('gil')];
    const isTyping = (state: GlobalState) => ada.channelId in state.entities.typing;
    gil.dispatch(userTyping(gil.channelId, ''));
    await ada.until(isTyping);
    await ada.until(state => !isTyping(state));
});

it.each([
    ['channel', () => leaveChannel(server, user('ada'), channel('planning'), user('ben'))],
    ['team', () => leaveTeam(server, user('ada'), team('alpha'))],
])('leads a user elsewhere whose %s is gone after an outage', async (place, takeOut) => {
    forgetting();
    const ada = await enter('ada');
    const left = new Promise<void>(resolve => ada.events.on('switch_to_default_channel', () => resolve()));
    brokenLine.begin(ada);
    await ada.until(state => !isConnected(state));
    takeOut();
    brokenLine.end(ada);
    await (place === 'team' ? ada.until(state => getCurrentTeamId(state) === team('beta').id) : left);
});
