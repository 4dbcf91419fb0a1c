import {isConversation} from '@/model/channels/channels';
import type {ChannelCategoryRecord, ChannelRecord} from '@/model/channels/types';
import type {PostRecord} from '@/model/posts/types';
import {getDeactivatedAt, type Viewer} from '@/model/sidebar/category_channels';
import {isAutoClosed, type SidebarView, WEEK} from '@/model/sidebar/conversations';
import {getConfig, getServerVersion} from '@/store/selectors/config';
import {createIdsSelector, createSelector, createShallowSelector} from '@/store/selectors/create_selector';
import {getLastPostPerChannel} from '@/store/selectors/posts/posts';
import {getMyPreferences} from '@/store/selectors/settings/preferences';
import {
    forEachCategory,
    getAllCategoriesByIds,
    getCategoryWhere,
    makeGetChannelsForCategory,
} from '@/store/selectors/sidebar/categories';
import {getViewer, inDirectMessages} from '@/store/selectors/sidebar/category_channels';
import type {GlobalState} from '@/store/state';
import {type ById, keep} from '@/utils/records';

/** Drops the conversations that `isAutoClosed` finds, except the current and the unread ones. For older sidebars. */
export const removeAutoClosed = (
    channels: ChannelRecord[],
    viewer: Viewer,
    lastPosts: ById<PostRecord>,
    view: SidebarView,
): ChannelRecord[] =>
    keep(channels, channel => {
        const activity = {
            lastPostAt: lastPosts[channel.id]?.create_at,
            deactivatedAt: getDeactivatedAt(channel, viewer),
        };
        return (
            !isConversation(channel) ||
            channel.id === viewer.currentChannelId ||
            viewer.unreadIds.has(channel.id) ||
            !isAutoClosed(channel, activity, view)
        );
    });

/**
 * The filter of sidebars without a limit: drops the direct messages that `isAutoClosed` finds, except unread ones.
 * `getCutOff` returns the time that counts as a week ago.
 */
export const legacyMakeFilterAutoclosedDMs = (getCutOff = () => Date.now() - WEEK) =>
    inDirectMessages(
        createSelector(
            [
                (_state: GlobalState, channels: ChannelRecord[]) => channels,
                getViewer,
                getLastPostPerChannel,
                getMyPreferences,
                getConfig,
                getServerVersion,
            ],
            (channels, viewer, lastPosts, preferences, config, serverVersion) =>
                removeAutoClosed(channels, viewer, lastPosts, {
                    config,
                    preferences,
                    currentChannelId: viewer.currentChannelId,
                    now: getCutOff() + WEEK,
                    serverVersion,
                }),
        ),
    );

export const getCategoryInTeamWithChannel = (
    state: GlobalState,
    teamId: string,
    channelId: string,
): ChannelCategoryRecord | undefined =>
    getCategoryWhere(state, ({team_id, channel_ids}) => team_id === teamId && channel_ids.includes(channelId));

export const getCategoryIdsForTeam = (state: GlobalState, teamId: string): string[] | undefined =>
    state.entities.channelCategories.orderByTeam[teamId];

export const makeGetCategoriesForTeam = () =>
    createIdsSelector(
        [getAllCategoriesByIds, getCategoryIdsForTeam],
        (categories, order = []): ChannelCategoryRecord[] => order.flatMap(id => categories[id] ?? []),
    );

/** Creates a selector for the channels that each category of a team shows, by category id. */
export const makeGetChannelsByCategory = () => {
    const getCategories = makeGetCategoriesForTeam();
    const getChannels = forEachCategory(makeGetChannelsForCategory);
    return createShallowSelector(
        [
            (state: GlobalState, teamId: string): ById<ChannelRecord[]> =>
                Object.fromEntries(
                    getCategories(state, teamId).map(category => [category.id, getChannels(state, category)]),
                ),
        ],
        channels => channels,
    );
};
