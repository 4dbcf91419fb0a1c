/*
 * Changes who belongs to a channel and what the user has set for it, on the server and in the
 * store. Joining, adding, removing and changing settings touch the store only after the server has
 * agreed; leaving changes the store first and undoes that on a refusal. Joining and that undo both
 * build their records with myChannelRecords, so a restored channel comes back the way a joined one
 * comes in. Failures reach the caller as an error in the result.
 */
import {type AsyncAction, bindClientFunc, quietCall, serverCall} from '@/actions/frame';
import {inTurn} from '@/actions/in_turn';
import {
    addChannelToCategory,
    addChannelToInitialCategory,
    noteFavorites,
    shouldShowLegacySidebar,
} from '@/actions/sidebar/categories';
import {applyAndUndo} from '@/actions/undo';
import {buildPreference, deletePreferences, savePreferences} from '@/actions/users/preferences';
import {loadRolesIfNeeded} from '@/actions/users/roles';
import {getMissingProfilesByIds} from '@/actions/users/users';
import {analytics} from '@/analytics';
import type {Client} from '@/client/client';
import {compareNotifyProps, isConversation} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelNotifyProps} from '@/model/channels/types';
import {General} from '@/model/general';
import {roleNamesOf} from '@/model/roles/roles';
import {Preferences} from '@/model/settings/preferences';
import {CategoryTypes} from '@/model/sidebar/constants';
import {type Action, batchActions} from '@/store/actions';
import {getCategoriesWhere, getCategory, getCategoryInTeamByType} from '@/store/selectors/categories';
import type {MyChannel} from '@/store/selectors/channel_lists';
import {getAllChannels, getMyChannelMember as getStoredMember} from '@/store/selectors/channels';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {insertWithoutDuplicates} from '@/utils/records';
import {findMyChannel, leaveRecords, myChannelRecords} from './reading_records';

/** Goes by the channel's id or else by its name. Nobody joins a conversation: who is in it is in it from its start. */
async function enter(
    client: Client,
    userId: string,
    teamId: string,
    channelId: string,
    channelName: string,
): Promise<MyChannel> {
    // An id wins over a name. The channel is fetched only once the user has been added, so a
    // refused addition ends the whole attempt with its error.
    if (channelId) {
        const member = await client.addToChannel(userId, channelId);
        return {channel: await client.getChannel(channelId), member};
    }
    const channel = await client.getChannelByName(teamId, channelName, true);
    const member = isConversation(channel)
        ? await client.getChannelMember(channel.id, userId)
        : await client.addToChannel(userId, channel.id);
    return {channel, member};
}

/**
 * Resolves to the server's answer once the channel and the membership are in the store. Placing
 * the channel in the sidebar and loading its roles are started but not waited for, so a failure
 * there does not show in the result. An empty categoryId leaves the choice to
 * addChannelToInitialCategory.
 */
export const joinChannel =
    (userId: string, teamId: string, channelId: string, channelName: string, categoryId = ''): AsyncAction<MyChannel> =>
    async (dispatch, getState) => {
        const result = await dispatch(serverCall(client => enter(client, userId, teamId, channelId, channelName)));
        if (result.data) {
            const {channel, member} = result.data;
            analytics.trackAction('action_channels_join', {channel_id: channelId});
            dispatch(batchActions(myChannelRecords(getState(), result.data)));
            dispatch(categoryId ? addChannelToCategory(categoryId, channel.id) : addChannelToInitialCategory(channel));
            dispatch(loadRolesIfNeeded(roleNamesOf([member])));
        }
        return result;
    };

/** Gives a channel back the place that it had in the sidebar. */
const restorePlaces =
    (before: GlobalState, channelId: string): Thunk =>
    (dispatch, getState) => {
        const holders = getCategoriesWhere(before, ({channel_ids}) => channel_ids.includes(channelId));
        // The places come from the state before leaving, but the channel goes into the categories
        // as they are now, so other changes made meanwhile are kept. If a category held a, b, c
        // and b was left, b goes back at index 1. A category that no longer exists is skipped.
        const data = holders.flatMap(({id, channel_ids}) => {
            const category = getCategory(getState(), id);
            const index = channel_ids.indexOf(channelId);
            return category
                ? {...category, channel_ids: insertWithoutDuplicates(category.channel_ids, channelId, index)}
                : [];
        });
        dispatch({type: 'RECEIVED_CATEGORIES', data});
    };

/** The channel is gone at once, and back when the server refuses. Its posts are loaded anew when it is opened. */
export const leaveChannel =
    (channelId: string): AsyncAction =>
    async (dispatch, getState) => {
        const state = getState();
        const userId = getCurrentUserId(state);
        // Channel and member are taken from the state before the removal, because the undo needs
        // them after the store has dropped them.
        const channel = getAllChannels(state)[channelId];
        const member = getStoredMember(state, channelId);
        if (!channel || !member) {
            return {error: new Error(`The user is in no channel "${channelId}".`)};
        }
        analytics.trackAction('action_channels_leave', {channel_id: channelId});
        return dispatch(
            applyAndUndo(
                batchActions(leaveRecords(state, channelId)),
                quietCall(client => client.removeFromChannel(userId, channelId).then(() => true as const)),
                before => (undo, getState) => {
                    // The store may have received the channel again in the meantime; that record
                    // is preferred to the older one kept from before.
                    const stored = getAllChannels(getState())[channelId] ?? channel;
                    undo(batchActions(myChannelRecords(getState(), {channel: stored, member})));
                    undo(restorePlaces(before, channelId));
                },
            ),
        );
    };

/**
 * If the server refuses, its result is passed on and the store stays as it was. The records go in
 * one batch, so that the profile list, the membership and the member count change together.
 */
export const addChannelMember =
    (channelId: string, userId: string, postRootId = ''): AsyncAction<ChannelMemberRecord> =>
    async dispatch => {
        const result = await dispatch(serverCall(client => client.addToChannel(userId, channelId, postRootId)));
        if (result.data) {
            analytics.trackAction('action_channels_add_member', {channel_id: channelId});
            dispatch(
                batchActions(
                    [
                        {type: 'RECEIVED_PROFILE_IN_CHANNEL', data: {id: channelId, user_id: userId}},
                        {type: 'RECEIVED_CHANNEL_MEMBER', data: result.data},
                        {type: 'ADD_CHANNEL_MEMBER_SUCCESS', id: channelId},
                    ],
                    'ADD_CHANNEL_MEMBER.BATCH',
                ),
            );
        }
        return result;
    };

/**
 * Any failed request is returned as an error and leaves the store alone. The action of the same
 * name in channel_members.ts differs in wrapping its request with ignoreNotFound.
 */
export const removeChannelMember =
    (channelId: string, userId: string): AsyncAction =>
    async dispatch => {
        const {error} = await dispatch(serverCall(client => client.removeFromChannel(userId, channelId)));
        if (error) {
            return {error};
        }
        analytics.trackAction('action_channels_remove_member', {channel_id: channelId});
        dispatch(
            batchActions(
                [
                    {type: 'RECEIVED_PROFILE_NOT_IN_CHANNEL', data: {id: channelId, user_id: userId}},
                    {type: 'REMOVE_CHANNEL_MEMBER_SUCCESS', id: channelId},
                ],
                'REMOVE_CHANNEL_MEMBER.BATCH',
            ),
        );
        return {data: true};
    };

/** Members with their profiles, as far as the store lacks those. */
export const getChannelMembers =
    (channelId: string, page = 0, perPage: number = General.CHANNELS_CHUNK_SIZE): AsyncAction<ChannelMemberRecord[]> =>
    async dispatch => {
        const result = await dispatch(
            bindClientFunc<ChannelMemberRecord[]>({
                clientFunc: client => client.getChannelMembers(channelId, page, perPage),
                onSuccess: 'RECEIVED_CHANNEL_MEMBERS',
            }),
        );
        // The profiles are requested in the background, so the members may be in the store before
        // the users they name.
        if (result.data) {
            dispatch(getMissingProfilesByIds(result.data.map(({user_id}) => user_id)));
        }
        return result;
    };

export const getChannelMembersByIds = (channelId: string, userIds: string[]) =>
    bindClientFunc<ChannelMemberRecord[]>({
        clientFunc: client => client.getChannelMembersByIds(channelId, userIds),
        onSuccess: 'RECEIVED_CHANNEL_MEMBERS',
    });

export const getChannelMember = (channelId: string, userId: string) =>
    bindClientFunc<ChannelMemberRecord>({
        clientFunc: client => client.getChannelMember(channelId, userId),
        onSuccess: 'RECEIVED_CHANNEL_MEMBER',
    });

/**
 * Asks the server, whereas the store's selector of the same name is imported here as
 * getStoredMember.
 */
export const getMyChannelMember = (channelId: string) =>
    bindClientFunc<ChannelMemberRecord>({
        clientFunc: client => client.getMyChannelMember(channelId),
        onSuccess: 'RECEIVED_MY_CHANNEL_MEMBER',
    });

export const updateChannelNotifyProps =
    (userId: string, channelId: string, props: ChannelNotifyProps): AsyncAction =>
    async (dispatch, getState) => {
        const sent = {user_id: userId, channel_id: channelId, ...props};
        // Changes for one channel share a queue key and so go out one after the other; those for
        // other channels do not wait for them.
        const {error} = await dispatch(
            inTurn(
                `settings of ${channelId}`,
                serverCall(client => client.updateChannelNotifyProps(sent)),
            ),
        );
        if (error) {
            return {error};
        }
        // Read only now, after the answer, so that settings which changed during the request are
        // not overwritten with old ones.
        const mine = findMyChannel(getState(), channelId);
        const stored = getStoredMember(getState(), channelId)?.notify_props;
        // Only the settings in props are replaced: desktop 'default' and mark_unread 'all',
        // changed by mark_unread 'mention', become 'default' and 'mention'. If no settings are
        // stored or nothing differs, no record is dispatched.
        const notifyProps = {...stored, ...props};
        if (stored && !compareNotifyProps(notifyProps, stored)) {
            const actions: Action[] = [{type: 'RECEIVED_CHANNEL_PROPS', data: {channel_id: channelId, notifyProps}}];
            if (mine) {
                // Teams do not count what is unread in muted channels.
                const member = {...mine.member, notify_props: notifyProps};
                actions.unshift(...myChannelRecords(getState(), {...mine, member}));
            }
            dispatch(batchActions(actions));
        }
        return {data: true};
    };

/**
 * Builds both favourite actions. With the legacy sidebar a favourite is a preference, saved as
 * 'true' or deleted; otherwise the channel moves to another category and the change is noted
 * afterwards. With updateCategory false that move is skipped.
 */
const setFavorite =
    (isFavorite: boolean) =>
    (channelId: string, updateCategory = true): AsyncAction =>
    async (dispatch, getState) => {
        const state = getState();
        if (shouldShowLegacySidebar(state)) {
            const userId = getCurrentUserId(state);
            const value = isFavorite ? 'true' : '';
            const preference = buildPreference(Preferences.CATEGORY_FAVORITE_CHANNEL, userId, channelId, value);
            return dispatch((isFavorite ? savePreferences : deletePreferences)(userId, [preference]));
        }
        const channel = getAllChannels(state)[channelId];
        if (updateCategory && channel) {
            const usual = isConversation(channel) ? CategoryTypes.DIRECT_MESSAGES : CategoryTypes.CHANNELS;
            const type = isFavorite ? CategoryTypes.FAVORITES : usual;
            // A channel without a team_id is looked up in the current team. If no category of the
            // type is found, there is no request and no error.
            const category = getCategoryInTeamByType(state, channel.team_id || getCurrentTeamId(state), type);
            const {error} = category ? await dispatch(addChannelToCategory(category.id, channelId)) : {};
            if (error) {
                return {error};
            }
        }
        // Reached only when no move has failed, so a refused one leaves the favourites as they
        // were.
        dispatch(noteFavorites(isFavorite, [channelId]));
        return {data: true};
    };

export const favoriteChannel = setFavorite(true);
export const unfavoriteChannel = setFavorite(false);
