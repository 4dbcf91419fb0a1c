import type {ChannelMemberRecord, ChannelRecord, ChannelType} from '@/model/channels/types';
import type {UserRecord} from '@/model/users/types';
import type {Action} from '@/store/actions';
import {initialState} from '@/store/initial_state';
import {rootReducer} from '@/store/reducers';
import type {GlobalState} from '@/store/state';

/* Creates records for tests of channels. The signed-in user has the id "me", and the current team the id "t". */

export const user = (id: string, delete_at = 0): UserRecord => ({
    id,
    username: id,
    first_name: '',
    last_name: '',
    nickname: '',
    email: '',
    position: '',
    roles: 'system_user',
    locale: 'en',
    auth_service: '',
    update_at: 1,
    delete_at,
});

export const channel = (id: string, type: ChannelType = 'O', fields: Partial<ChannelRecord> = {}): ChannelRecord => ({
    id,
    name: id,
    display_name: id,
    type,
    team_id: type === 'O' || type === 'P' ? 't' : '',
    header: '',
    purpose: '',
    creator_id: '',
    create_at: 1,
    update_at: 1,
    delete_at: 0,
    last_post_at: 1,
    total_msg_count: 10,
    total_msg_count_root: 10,
    ...fields,
});

/** Creates the user's membership in a channel with the given numbers of unread posts and mentions. */
export const member = (
    channel_id: string,
    unread = 0,
    mentions = 0,
    fields: Partial<ChannelMemberRecord> = {},
): ChannelMemberRecord => ({
    channel_id,
    user_id: 'me',
    roles: 'channel_user',
    last_viewed_at: 1,
    msg_count: 10 - unread,
    msg_count_root: 10 - unread,
    mention_count: mentions,
    mention_count_root: mentions,
    notify_props: {mark_unread: 'all'},
    ...fields,
});

/** Returns the state after the actions. */
export const run = (state: GlobalState, ...actions: Action[]): GlobalState =>
    actions.reduce<GlobalState>(rootReducer, state);

/** Returns the state of a signed-in user with these channels, after further actions. */
export const signedIn = (
    channels: ChannelRecord[],
    channelMembers: ChannelMemberRecord[],
    ...actions: Action[]
): GlobalState =>
    run(
        initialState,
        {type: 'RECEIVED_ME', data: user('me')},
        {type: 'SELECT_TEAM', data: 't'},
        {type: 'RECEIVED_MY_CHANNELS_WITH_MEMBERS', data: {channels, channelMembers}},
        ...actions,
    );
