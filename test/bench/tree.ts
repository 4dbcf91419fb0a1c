/*
 * Builds a filled store for the benchmarks by sending generated records through the app's own
 * reducer. `createState` lists the actions in the order of a session: the user, the other
 * profiles, the team, its channels, and then the posts of one channel after another. Records refer
 * to each other by ids that follow from a kind and an index, so no lookup is needed. `post` can
 * also be called later with higher indexes to continue the same numbering.
 */
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import type {PostRecord} from '@/model/posts/types';
import type {UserRecord} from '@/model/users/types';
import type {Action} from '@/store/actions';
import {initialState} from '@/store/initial_state';
import {rootReducer} from '@/store/reducers';
import type {GlobalState} from '@/store/state';

/**
 * Read once, so that all records share one time, and post times differ only by their index.
 */
const NOW = Date.now();
const TEAM = 'team';
/**
 * 50,000 posts come with 5,000 users and 250 channels, 1,000 posts with 100 users and 5 channels.
 */
const USERS_PER_POST = 1 / 10;
const CHANNELS_PER_POST = 1 / 200;

/**
 * Pads the number so that the id has 26 characters: for `user` and 7, 21 zeros stand before the 7.
 * Ids of one kind thus sort like their indexes.
 */
const createId = (kind: string, index: number) => `${kind}${String(index).padStart(26 - kind.length, '0')}`;
/**
 * A fractional length is rounded down by `Array.from`.
 */
const createList = <T>(length: number, make: (index: number) => T): T[] =>
    Array.from({length}, (_, index) => make(index));

const user = (index: number): UserRecord => ({
    id: createId('user', index),
    username: `user.${index}`,
    first_name: 'First',
    last_name: `Last ${index}`,
    nickname: '',
    email: `user.${index}@example.com`,
    position: 'Engineer',
    roles: 'system_user',
    locale: 'en',
    auth_service: '',
    create_at: NOW,
    update_at: NOW,
    delete_at: 0,
    last_picture_update: NOW,
    timezone: {useAutomaticTimezone: 'true', automaticTimezone: 'Europe/Berlin', manualTimezone: ''},
    props: {},
});

const channel = (index: number): ChannelRecord => ({
    id: createId('channel', index),
    team_id: TEAM,
    type: 'O',
    name: `channel-${index}`,
    display_name: `Channel ${index}`,
    header: 'What this channel is about',
    purpose: '',
    creator_id: createId('user', 0),
    create_at: NOW,
    update_at: NOW,
    delete_at: 0,
    extra_update_at: 0,
    last_post_at: NOW,
    last_root_post_at: NOW,
    total_msg_count: 100,
    total_msg_count_root: 100,
    scheme_id: null,
    group_constrained: null,
    shared: null,
});

/**
 * The counts equal the channel's totals of 100, so that the channel starts without unread
 * messages.
 */
const membership = (channelId: string): ChannelMemberRecord => ({
    channel_id: channelId,
    user_id: createId('user', 0),
    roles: 'channel_user',
    last_viewed_at: NOW,
    msg_count: 100,
    msg_count_root: 100,
    mention_count: 0,
    mention_count_root: 0,
    notify_props: {desktop: 'default', email: 'default', mark_unread: 'all', push: 'default'},
    last_update_at: NOW,
    scheme_user: true,
    scheme_admin: false,
});

/** Creates a post. The `index` determines its id, time and author, who is one of the first `authors` users. */
export const post = (index: number, channelId: string, authors: number): PostRecord => ({
    id: createId('post', index),
    channel_id: channelId,
    root_id: '',
    user_id: createId('user', index % authors),
    create_at: NOW - 1e9 + index * 1000,
    update_at: NOW - 1e9 + index * 1000,
    edit_at: 0,
    delete_at: 0,
    type: '',
    message: `Message ${index}: a sentence or two, as long as people write them on an average day. See @user.1?`,
    props: {disable_group_highlight: true},
    original_id: '',
    hashtags: '',
    pending_post_id: '',
    is_pinned: false,
    reply_count: 0,
    last_reply_at: 0,
    participants: null,
    is_following: false,
    has_reactions: index % 5 === 0,
    metadata: {
        embeds: index % 10 ? [] : [{type: 'opengraph', url: `https://example.com/articles/${index}`}],
        reactions:
            index % 5 ? [] : [{user_id: createId('user', 1), post_id: createId('post', index), emoji_name: 'thumbsup'}],
    },
});

/**
 * Creates the state of a signed-in user with a number of loaded posts, and users and channels in proportion. Also
 * returns the channels and the number of authors.
 */
export function createState(posts: number) {
    const users = createList(posts * USERS_PER_POST, user);
    const channels = createList(posts * CHANNELS_PER_POST, channel);
    const me = user(0);
    const actions: Action[] = [
        {type: 'RECEIVED_ME', data: me},
        {type: 'RECEIVED_PROFILES_LIST', data: users},
        {type: 'RECEIVED_STATUSES', data: users.map(({id: user_id}) => ({user_id, status: 'online'}))},
        {type: 'SELECT_TEAM', data: TEAM},
        {
            type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS',
            data: {channels, channelMembers: channels.map(({id: channelId}) => membership(channelId)), teamId: TEAM},
        },
        ...channels.flatMap((own, place): Action[] => {
            // Deals the posts out in turns: with 5 channels, the one at place 2 gets the posts 2,
            // 7, 12 and so on. Each channel thus spans the whole period. The list is reversed to
            // have the newest post first.
            const page = createList(posts / channels.length, index =>
                post(place + index * channels.length, own.id, users.length),
            ).reverse();
            const data = {
                order: page.map(({id: postId}) => postId),
                posts: Object.fromEntries(page.map(p => [p.id, p])),
            };
            // The posts are stored before the channel's order refers to them. As each channel is
            // selected in turn, the last one stays open, and the first one can serve as a channel
            // in the background.
            return [
                {type: 'RECEIVED_POSTS', data},
                {type: 'RECEIVED_POSTS_IN_CHANNEL', channelId: own.id, data, recent: true},
                {type: 'SELECT_CHANNEL', data: own.id, extra: {channel: own, teamId: TEAM}},
            ];
        }),
    ];
    const state = actions.reduce<GlobalState>(rootReducer, initialState);
    // Callers pass `authors` to `post`, which takes the index modulo this number, so that new
    // posts also have known authors.
    return {state, channels, authors: users.length};
}
