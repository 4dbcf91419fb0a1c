import {type AsyncAction, quietCall} from '@/actions/frame';
import {isShownInTeam} from '@/actions/sidebar/channel_visibility';
import {buildShowPreferences, type ShowCategory} from '@/actions/users/preferences';
import {getMissingRoles} from '@/actions/users/roles';
import {isChannelMuted} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import {roleNamesOf} from '@/model/roles/roles';
import type {PreferenceRecord} from '@/model/settings/preferences';
import {Preferences} from '@/model/settings/preferences';
import type {Action, ChannelProfiles} from '@/store/actions';
import {getMyChannelMember} from '@/store/selectors/channels';
import {getCurrentUserId} from '@/store/selectors/current';
import {getRedirectChannelForTeam} from '@/store/selectors/default_channel';
import {get} from '@/store/selectors/preferences';
import {getUser} from '@/store/selectors/users';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {myChannelRecords} from './reading_records';

/* Records about channels, for store updates of those who ask for them. Nothing here changes the store by itself. */

export const fetchMyChannel = (channelId: string): AsyncAction<ChannelRecord> =>
    quietCall(client => client.getChannel(channelId));

export const fetchMyChannelMember = (channelId: string): AsyncAction<ChannelMemberRecord> =>
    quietCall(client => client.getMyChannelMember(channelId));

/**
 * A channel that the store may lack, with what the user may do there. What is unread in it is new to its team when the
 * user has just come into the channel, and otherwise counted already.
 */
export const fetchChannelAndMyMember =
    (channelId: string, hasJustCome = false): Thunk<Promise<Action[]>> =>
    async (dispatch, getState) => {
        const known = getMyChannelMember(getState(), channelId);
        const [{data: channel}, {data: member}] = await Promise.all([
            dispatch(fetchMyChannel(channelId)),
            dispatch(fetchMyChannelMember(channelId)),
        ]);
        if (!channel || !member) {
            return [];
        }
        const missing = getMissingRoles(getState(), roleNamesOf([member]));
        const {data: roles = []} = missing.length
            ? await dispatch(quietCall(client => client.getRolesByNames(missing)))
            : {};
        if (getMyChannelMember(getState(), channelId) !== known) {
            // The answer may not know what the user has read there while it was on its way.
            return dispatch(fetchChannelAndMyMember(channelId, hasJustCome));
        }
        return [
            ...(hasJustCome
                ? myChannelRecords(getState(), {channel, member})
                : ([
                      {type: 'RECEIVED_CHANNEL', data: channel},
                      {type: 'RECEIVED_MY_CHANNEL_MEMBER', data: member},
                  ] as const)),
            {type: 'RECEIVED_ROLES', data: roles},
        ];
    };

/** The membership in a channel that the user has just made, as the server will tell it. */
export const firstMembership = (
    {id, create_at}: ChannelRecord,
    user_id: string,
    roles: string = General.CHANNEL_USER_ROLE,
): ChannelMemberRecord => ({
    channel_id: id,
    user_id,
    roles,
    last_viewed_at: 0,
    msg_count: 0,
    msg_count_root: 0,
    mention_count: 0,
    mention_count_root: 0,
    notify_props: {desktop: 'default', mark_unread: 'all'},
    last_update_at: create_at,
});

/** The channel to open in a team: the one that the user saw there last, if it can still be found there. */
export function lastChannelIdForTeam(state: GlobalState, teamId: string): string {
    const lastId = state.views.team.lastChannelForTeam[teamId]?.[0] ?? '';
    return isShownInTeam(state, teamId, lastId) ? lastId : (getRedirectChannelForTeam(state, teamId)?.id ?? '');
}

/** A new post that the user does not see. The mentioned users come as a list or as its JSON text. */
export function markChannelAsUnread(
    state: GlobalState,
    teamId: string,
    channelId: string,
    mentions?: string | string[],
    isRoot = false,
): Action[] {
    const change = {teamId, channelId, amount: 1, amountRoot: Number(isRoot)};
    const onlyMentions = isChannelMuted(getMyChannelMember(state, channelId));
    const actions: Action[] = [
        {type: 'INCREMENT_TOTAL_MSG_COUNT', data: change},
        {type: 'INCREMENT_UNREAD_MSG_COUNT', data: {...change, onlyMentions}},
    ];
    if (mentions?.includes(getCurrentUserId(state))) {
        actions.push({type: 'INCREMENT_UNREAD_MENTION_COUNT', data: change});
    }
    return actions;
}

/** Tells the server to show conversations, and gives the record of it. */
export const showConversations =
    (preferences: PreferenceRecord[]): Thunk<Action> =>
    (_dispatch, getState, {client}) => {
        client.savePreferences(getCurrentUserId(getState()), preferences).catch(() => undefined);
        return {type: 'RECEIVED_PREFERENCES', data: preferences};
    };

/** Brings a conversation back that the user has put away. Null when it is in the sidebar. */
const showAgain =
    (category: ShowCategory, name: string): Thunk<Action | null> =>
    (dispatch, getState) => {
        const state = getState();
        return get(state, category, name, 'false') === 'false'
            ? dispatch(showConversations(buildShowPreferences(category, getCurrentUserId(state), name)))
            : null;
    };

export const makeDirectChannelVisibleIfNecessary = (otherUserId: string) =>
    showAgain(Preferences.CATEGORY_DIRECT_CHANNEL_SHOW, otherUserId);

/** Who else is in a channel. */
export const loadChannelProfiles =
    (channelId: string): AsyncAction<ChannelProfiles> =>
    (dispatch, getState) =>
        dispatch(
            quietCall(async client => {
                const users = await client.getProfilesInChannel(channelId);
                return {channelId, users: users.filter(({id}) => id !== getCurrentUserId(getState()))};
            }),
        );

/** What arrived of several such lists. */
export const collectChannelProfiles =
    (requests: Array<AsyncAction<ChannelProfiles>>): Thunk<Promise<Array<{data: ChannelProfiles}>>> =>
    async dispatch => {
        const results = await Promise.all(requests.map(request => dispatch(request)));
        return results.flatMap(({data}) => (data ? {data} : []));
    };

export const makeGroupMessageVisibleIfNecessary =
    (channelId: string): Thunk<Promise<Action[] | null>> =>
    async dispatch => {
        const shown = dispatch(showAgain(Preferences.CATEGORY_GROUP_CHANNEL_SHOW, channelId));
        if (!shown) {
            return null;
        }
        const data = await dispatch(collectChannelProfiles([loadChannelProfiles(channelId)]));
        return [{type: 'RECEIVED_BATCHED_PROFILES_IN_CHANNEL', data}, shown];
    };

/** Who the users are that preferences show conversations with, as far as the store lacks them. */
export const getAddedDmUsersIfNecessary =
    (preferences: PreferenceRecord[]): Thunk<Promise<Action[]>> =>
    async (dispatch, getState) => {
        const missing = preferences
            .filter(({category, value}) => category === Preferences.CATEGORY_DIRECT_CHANNEL_SHOW && value === 'true')
            .map(({name}) => name)
            .filter(id => !getUser(getState(), id));
        if (!missing.length) {
            return [];
        }
        const {data = []} = await dispatch(quietCall(client => client.getProfilesByIds(missing)));
        return data.length ? [{type: 'RECEIVED_PROFILES_LIST', data}] : [];
    };
