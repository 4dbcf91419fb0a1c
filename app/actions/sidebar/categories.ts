/*
 * Reads and changes the categories of a team's sidebar, in the store and on the server. Requests
 * go through `ask`, which lines them up per team. Moves, reorderings and patches go through
 * `change`, which shows the result at once and puts things right if the server refuses; muting
 * waits for the server's answer instead, and collapsing never leaves the device. To notice changes
 * made during a request, the code compares the `channelCategories` part of the state by identity,
 * so reducers have to replace that object whenever something in it changes.
 */
import {type AsyncAction, serverCall} from '@/actions/frame';
import {inTurn} from '@/actions/in_turn';
import {applyAndUndo} from '@/actions/undo';
import {buildPreference} from '@/actions/users/preferences';
import {getMissingProfilesByIds} from '@/actions/users/users';
import type {Client} from '@/client/client';
import {getUserIdFromChannelName, isConversation, isDirectChannel} from '@/model/channels/channels';
import type {ChannelCategoryRecord, ChannelRecord, OrderedChannelCategories} from '@/model/channels/types';
import {Preferences} from '@/model/settings/preferences';
import {CategorySorting, CategoryTypes} from '@/model/sidebar/constants';
import {type Action, type ActionOf, batchActions} from '@/store/actions';
import {
    getCategoriesWhere,
    getCategory,
    getCategoryIdsForTeam,
    getCategoryInTeamByType,
} from '@/store/selectors/categories';
import {getConfig, getServerVersion} from '@/store/selectors/config';
import {getCurrentUserId} from '@/store/selectors/current';
import {getNewSidebarPreference} from '@/store/selectors/preferences';
import {getUserIdsInChannels} from '@/store/selectors/users';
import type {GlobalState} from '@/store/state';
import type {Thunk} from '@/store/store';
import {insertMultipleWithoutDuplicates, insertWithoutDuplicates, removeItem} from '@/utils/records';
import {isMinimumServerVersion} from '@/utils/version';

/** Whether the sidebar shows fixed sections, as it did before servers kept the user's own categories. */
export function shouldShowLegacySidebar(state: GlobalState): boolean {
    const config = getConfig(state);
    const version = config.Version || getServerVersion(state);
    // From 5.32 on the server's configuration decides alone. Below that the user's preference
    // does, and with no known version the legacy sidebar is shown: 5.31.9 with the preference on
    // gives false, no version at all gives true.
    return isMinimumServerVersion(version, 5, 32)
        ? config.EnableLegacySidebar === 'true'
        : !version || !getNewSidebarPreference(state);
}

export const receivedCategoryOrder = (teamId: string, order: string[]): ActionOf<'RECEIVED_CATEGORY_ORDER'> => ({
    type: 'RECEIVED_CATEGORY_ORDER',
    data: {teamId, order},
});

const receivedCategories = (data: ChannelCategoryRecord[]): ActionOf<'RECEIVED_CATEGORIES'> => ({
    type: 'RECEIVED_CATEGORIES',
    data,
});

/** Whether a category is collapsed is this device's own affair, whatever the server says of it. */
const fromServer = ({collapsed: _, ...category}: ChannelCategoryRecord): ChannelCategoryRecord => category;

/** Requests for a team's categories wait for one another: they carry whole lists, which the next one builds on. */
const ask =
    <T>(teamId: string, call: (client: Client, userId: string) => Promise<T>): AsyncAction<T> =>
    (dispatch, getState) => {
        // Read when the request is made, not when its turn comes, so a waiting request keeps the
        // user who caused it.
        const userId = getCurrentUserId(getState());
        // The key contains the team, so requests for different teams do not hold each other up.
        return dispatch(
            inTurn(
                `categories of ${teamId}`,
                serverCall(client => call(client, userId)),
            ),
        );
    };

const getStored = (state: GlobalState) => state.entities.channelCategories;

export const fetchMyCategories =
    (teamId: string): AsyncAction<OrderedChannelCategories> =>
    async (dispatch, getState) => {
        // Taken before the request is lined up, so changes made while it waits for its turn count
        // too.
        const known = getStored(getState());
        const result = await dispatch(ask(teamId, (client, userId) => client.getChannelCategories(userId, teamId)));
        // A failed request leaves the stored categories as they are.
        if (!result.data) {
            return result;
        }
        // Any new object counts, even one for another team or a collapsed category. The repeated
        // request queues behind those already waiting, so its answer includes their changes. This
        // goes on until an answer arrives with nothing changed meanwhile.
        if (getStored(getState()) !== known) {
            // The answer may not know what changed here while it was on its way.
            return dispatch(fetchMyCategories(teamId));
        }
        const {categories, order} = result.data;
        // Categories and order come from one answer and are stored together. Without the
        // `collapsed` key, the records say nothing that could replace the device's own value.
        dispatch(batchActions([receivedCategories(categories.map(fromServer)), receivedCategoryOrder(teamId, order)]));
        return result;
    };

/** Changes the sidebar before the server has agreed. */
const change =
    <A extends Action & {data: unknown}>(
        teamId: string,
        action: A,
        opposite: A,
        call: (client: Client, userId: string) => Promise<unknown>,
    ): AsyncAction<A['data']> =>
    async dispatch => {
        // On failure, the undo step compares the present categories with those right after
        // `action`. If they are the same object, `opposite` restores the former records. If a
        // second move has come in between, `opposite` would bring back lists from before both
        // moves and lose the second, so the categories are fetched.
        const {error} = await dispatch(
            applyAndUndo(
                action,
                ask(teamId, call),
                (_before, changed) => (dispatch, getState) =>
                    getStored(getState()) === getStored(changed)
                        ? dispatch(opposite)
                        : // Once more has changed, only the server can say how things stand.
                          dispatch(fetchMyCategories(teamId)),
            ),
        );
        // The data are those that were put into the store, not the server's answer.
        return error ? {error} : {data: action.data};
    };

/** For what is done to a category that has to be in the store. */
const withCategory =
    <T>(categoryId: string, act: (category: ChannelCategoryRecord) => AsyncAction<T>): AsyncAction<T> =>
    async (dispatch, getState) => {
        // Looked up when the action is dispatched, so `act` works on the latest record. For an
        // unknown id, the caller gets an error and no request is made.
        const category = getCategory(getState(), categoryId);
        return category ? dispatch(act(category)) : {error: new Error(`There is no category "${categoryId}".`)};
    };

const withChannelOnTop = (category: ChannelCategoryRecord, channelId: string): ChannelCategoryRecord => ({
    ...category,
    channel_ids: insertWithoutDuplicates(category.channel_ids, channelId, 0),
});

/** Gives a new channel its place where the server will put it as well: direct and group channels in every team. */
export const addChannelToInitialCategory =
    (channel: ChannelRecord, setOnServer = false): AsyncAction<ChannelCategoryRecord[] | false> =>
    async (dispatch, getState) => {
        const state = getState();
        // Searches all teams, because a direct or group channel can stand in one category per
        // team.
        const holders = getCategoriesWhere(state, ({channel_ids}) => channel_ids.includes(channel.id));
        if (isConversation(channel)) {
            // The name of a direct channel tells the other user's id. For a group, the members
            // known to the store are used, which may be none.
            const memberIds = isDirectChannel(channel)
                ? [getUserIdFromChannelName(getCurrentUserId(state), channel.name)]
                : [...(getUserIdsInChannels(state)[channel.id] ?? [])];
            // Not awaited: the channel gets its place before the profiles have arrived.
            dispatch(getMissingProfilesByIds(memberIds));
            // Leaves out teams that already show the channel, perhaps among the favourites. If
            // `beta` holds it and `alpha` does not, only the direct messages of `alpha` receive
            // it.
            const free = getCategoriesWhere(
                state,
                ({type, team_id}) =>
                    type === CategoryTypes.DIRECT_MESSAGES && !holders.some(holder => holder.team_id === team_id),
            );
            // Only the store changes here; `setOnServer` has no effect on conversations.
            return dispatch(receivedCategories(free.map(category => withChannelOnTop(category, channel.id))));
        }
        const category = getCategoryInTeamByType(state, channel.team_id, CategoryTypes.CHANNELS);
        // False means that nothing was done, either because the channel has a place already or
        // because the team's categories are not loaded.
        if (holders.length || !category) {
            return {data: false};
        }
        // Through the server, the change can be refused and undone; the other way merely shows
        // what the server is expected to do by itself.
        return setOnServer
            ? dispatch(addChannelToCategory(category.id, channel.id))
            : dispatch(receivedCategories([withChannelOnTop(category, channel.id)]));
    };

/** Favourites are known by preferences as well, which the server keeps in step by itself. */
export const noteFavorites =
    (isFavorite: boolean, channelIds: string[]): Thunk =>
    (dispatch, getState) => {
        const userId = getCurrentUserId(getState());
        const data = channelIds.map(id => buildPreference(Preferences.CATEGORY_FAVORITE_CHANNEL, userId, id));
        dispatch({type: isFavorite ? 'RECEIVED_PREFERENCES' : 'DELETED_PREFERENCES', data});
    };

/** Moving a channel by hand into a category without a sorting of its own makes the order there the user's. */
export const moveChannelsToCategory = (
    categoryId: string,
    channelIds: string[],
    newIndex: number,
    setManualSorting = true,
): AsyncAction<ChannelCategoryRecord[]> =>
    withCategory(categoryId, target => async (dispatch, getState) => {
        const {type, team_id, sorting, channel_ids} = target;
        // Only the default sorting gives way. A sorting that was chosen stays, and so does that of
        // direct messages.
        const becomesManual =
            setManualSorting && type !== CategoryTypes.DIRECT_MESSAGES && sorting === CategorySorting.Default;
        // Confined to the target's team, so a conversation moved in one team keeps its place in
        // the others.
        const sources = getCategoriesWhere(
            getState(),
            source =>
                source.id !== categoryId &&
                source.team_id === team_id &&
                source.channel_ids.some(id => channelIds.includes(id)),
        );
        // Target and sources go into the store and to the server together, so a channel is not
        // left in two categories of the team. Moving `b` from [a, b, c] to index 1 of [x, y] gives
        // [x, b, y] and [a, c].
        const changed = [
            {
                ...target,
                sorting: becomesManual ? CategorySorting.Manual : sorting,
                channel_ids: insertMultipleWithoutDuplicates(channel_ids, channelIds, newIndex),
            },
            ...sources.map(source => ({...source, channel_ids: removeItem(source.channel_ids, ...channelIds)})),
        ];
        // `target` and `sources` are still the records from before the move, so they serve as the
        // way back.
        const result = await dispatch(
            change(team_id, receivedCategories(changed), receivedCategories([target, ...sources]), (client, userId) =>
                client.updateChannelCategories(userId, team_id, changed),
            ),
        );
        // Preferences follow only after success, which is why `change` need not undo them.
        if (result.data) {
            // `sources` still has the old lists, so `left` tells which channels were favourites
            // before. Moving `planning` from the favourites to the channels removes its
            // preference; moving it between two other categories gives an empty list.
            const left = sources.find(source => source.type === CategoryTypes.FAVORITES)?.channel_ids ?? [];
            const isFavorite = type === CategoryTypes.FAVORITES;
            dispatch(noteFavorites(isFavorite, isFavorite ? channelIds : channelIds.filter(id => left.includes(id))));
        }
        return result;
    });

/**
 * Leaving out `setManualSorting` passes undefined, for which the default of true applies.
 */
export const moveChannelToCategory = (
    categoryId: string,
    channelId: string,
    newIndex: number,
    setManualSorting?: boolean,
) => moveChannelsToCategory(categoryId, [channelId], newIndex, setManualSorting);

/**
 * Goes to the top without making the sorting manual, since the user has not chosen this place.
 */
export const addChannelToCategory = (categoryId: string, channelId: string) =>
    moveChannelToCategory(categoryId, channelId, 0, false);

export const moveCategory =
    (teamId: string, categoryId: string, newIndex: number): AsyncAction<{teamId: string; order: string[]}> =>
    (dispatch, getState) => {
        const former = getCategoryIdsForTeam(getState(), teamId) ?? [];
        // The index counts in the new order: moving `w` to 3 in [f, w, c, d] gives [f, c, d, w].
        const order = insertWithoutDuplicates(former, categoryId, newIndex);
        return dispatch(
            change(
                teamId,
                receivedCategoryOrder(teamId, order),
                receivedCategoryOrder(teamId, former),
                (client, userId) => client.updateChannelCategoryOrder(userId, teamId, order),
            ),
        );
    };

const storeCategory = (data: ChannelCategoryRecord): ActionOf<'RECEIVED_CATEGORY'> => ({
    type: 'RECEIVED_CATEGORY',
    data,
});

export const patchCategory = (
    categoryId: string,
    patch: Partial<ChannelCategoryRecord>,
): AsyncAction<ChannelCategoryRecord> =>
    withCategory(categoryId, category => {
        // The patch is laid over the stored record and the whole category is sent, because the
        // server call takes a full record. The unpatched record is kept for undoing.
        const patched = {...category, ...patch};
        return change(category.team_id, storeCategory(patched), storeCategory(category), (client, userId) =>
            client.updateChannelCategory(userId, category.team_id, patched),
        );
    });

export const renameCategory = (categoryId: string, displayName: string) =>
    patchCategory(categoryId, {display_name: displayName});

export const setCategorySorting = (categoryId: string, sorting: ChannelCategoryRecord['sorting']) =>
    patchCategory(categoryId, {sorting});

/** Its channels are muted with it. */
export const setCategoryMuted = (categoryId: string, muted: boolean): AsyncAction<ChannelCategoryRecord> =>
    withCategory(categoryId, category => async dispatch => {
        // Does not use `change`: the store waits for the answer, so a refusal leaves nothing to
        // undo.
        const result = await dispatch(
            ask(category.team_id, (client, userId) =>
                client.updateChannelCategory(userId, category.team_id, {...category, muted}),
            ),
        );
        if (result.data) {
            // The channels are taken from the server's answer, which may know more of them than
            // the store does.
            const channels = result.data.channel_ids.map(
                (channelId): Action => ({type: 'SET_CHANNEL_MUTED', data: {channelId, muted}}),
            );
            // Category and channels change in one batch. `fromServer` again keeps the answer from
            // deciding whether the category is collapsed.
            dispatch(batchActions([storeCategory(fromServer(result.data)), ...channels]));
        }
        return result;
    });

/**
 * No request is made. The stored categories change all the same, so a fetch that is under way will
 * ask once more.
 */
export const setCategoryCollapsed = (categoryId: string, collapsed: boolean): AsyncAction<ChannelCategoryRecord> =>
    withCategory(categoryId, category => async dispatch => dispatch(storeCategory({...category, collapsed})));

export const collapseCategory = (categoryId: string) => setCategoryCollapsed(categoryId, true);
export const expandCategory = (categoryId: string) => setCategoryCollapsed(categoryId, false);

/** The server tells of new and deleted categories, whereupon all are fetched. */
export const createCategory =
    (teamId: string, displayName: string, channelIds: string[] = []): AsyncAction<ChannelCategoryRecord> =>
    dispatch =>
        dispatch(
            ask(teamId, (client, userId) =>
                client.createChannelCategory(userId, teamId, {
                    team_id: teamId,
                    user_id: userId,
                    display_name: displayName,
                    channel_ids: channelIds,
                }),
            ),
        );

/**
 * The category is looked up for its team, which the request and its queue need. The store is not
 * changed here, not even after success.
 */
export const deleteCategory = (categoryId: string): AsyncAction =>
    withCategory(categoryId, ({team_id}) =>
        ask(team_id, async (client, userId) => {
            // The value returned afterwards becomes the `data` of the result, by which callers
            // tell success from an error.
            await client.deleteChannelCategory(userId, team_id, categoryId);
            return true as const;
        }),
    );
