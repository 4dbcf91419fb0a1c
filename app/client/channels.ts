/*
 * Builds the requests for channels, each with the shape that its answer should have. Most of the
 * loading and searching operations send their request directly, while those that create, change,
 * archive or restore a channel go through `track` first, which records an event and returns the
 * object that sends the request. Lists are loaded by page where `page` and `per_page` are
 * parameters. Parameters in snake case often double as keys of the query, body or event, so their
 * names are part of what is sent.
 */
import type {ChannelRecord, ChannelStatsRecord, GroupMemberCountRecord} from '@/model/channels/types';
import {PER_PAGE_DEFAULT} from './constants';
import type {ClientCore} from './core';
import {path} from './path';
import {channelShape, noData} from './response_shapes';
import {id, list, number, record, type Shape} from './shape';

/**
 * The answer of `getAllChannels` when the total is asked for; otherwise it is a bare list.
 */
export interface ChannelPage {
    channels: ChannelRecord[];
    total_count: number;
}

/**
 * `Total` carries the literal value of `includeTotalCount` into the return type of
 * `getAllChannels`. With `true` that is a `ChannelPage`, and without the option a list. A variable
 * of type boolean gives a union of both, which the caller has to tell apart.
 */
interface AllChannelsOptions<Total extends boolean> {
    notAssociatedToGroup?: string;
    excludeDefaultChannels?: boolean;
    includeTotalCount?: Total;
}

/**
 * Operations for channels themselves: finding, loading, creating, changing and archiving them, and counting their
 * members. `ChannelMembersMixin` has those for memberships, notification settings and reading.
 */
export const ChannelsMixin = (api: ClientCore) => ({
    /** With `includeTotalCount`, returns a page with the number of all channels instead of a list. */
    getAllChannels: <Total extends boolean = false>(
        page = 0,
        per_page = PER_PAGE_DEFAULT,
        {notAssociatedToGroup = '', excludeDefaultChannels = false, includeTotalCount}: AllChannelsOptions<Total> = {},
    ) => {
        // The shape is chosen at run time and the type at compile time, and the compiler can't
        // connect the two. The assertion below does so, and holds only while this condition and
        // the conditional type agree: true gives a page, false or undefined a list.
        const shape = includeTotalCount ? record<ChannelPage>({channels: list(channelShape)}) : list(channelShape);
        return api.get(shape as Shape<Total extends true ? ChannelPage : ChannelRecord[]>, path`/channels`, {
            page,
            per_page,
            not_associated_to_group: notAssociatedToGroup,
            exclude_default_channels: excludeDefaultChannels,
            include_total_count: Boolean(includeTotalCount),
        });
    },
    /** The public channels of a team, without archived ones. */
    getChannels: (teamId: string, page = 0, per_page = PER_PAGE_DEFAULT) =>
        api.get(list(channelShape), path`/teams/${teamId}/channels`, {page, per_page}),
    // The counterpart of `getChannels`, with the same paging but only archived channels.
    getArchivedChannels: (teamId: string, page = 0, per_page = PER_PAGE_DEFAULT) =>
        api.get(list(channelShape), path`/teams/${teamId}/channels/deleted`, {page, per_page}),
    /**
     * The user's channels in a team, and all direct and group channels. With `include_deleted`, also those that were
     * archived since `last_delete_at`.
     */
    getMyChannels: (teamId: string, include_deleted = false, last_delete_at = 0) =>
        api.get(list(channelShape), path`/users/me/teams/${teamId}/channels`, {include_deleted, last_delete_at}),
    autocompleteChannels: (teamId: string, name: string) =>
        api.get(list(channelShape), path`/teams/${teamId}/channels/autocomplete`, {name}),
    // Differs from `autocompleteChannels` only in the endpoint; both send the typed text as
    // `name`.
    autocompleteChannelsForSearch: (teamId: string, name: string) =>
        api.get(list(channelShape), path`/teams/${teamId}/channels/search_autocomplete`, {name}),
    // Searches use POST and carry the term in the body, whereas autocompletion puts it in the
    // query.
    searchChannels: (teamId: string, term: string) =>
        api.post(list(channelShape), path`/teams/${teamId}/channels/search`, {term}),
    searchArchivedChannels: (teamId: string, term: string) =>
        api.post(list(channelShape), path`/teams/${teamId}/channels/search_archived`, {term}),

    getChannel: (channel_id: string) =>
        api.track('api_channel_get', {channel_id}).get(channelShape, path`/channels/${channel_id}`),
    // Needs the team's id. `getChannelByNameAndTeamName` serves callers that know only the team's
    // name, for example from a URL.
    getChannelByName: (teamId: string, name: string, include_deleted = false) =>
        api.get(channelShape, path`/teams/${teamId}/channels/name/${name}`, {include_deleted}),
    getChannelByNameAndTeamName: (team_name: string, channel_name: string, include_deleted = false) =>
        api
            .track('api_channel_get_by_name_and_teamName', {channel_name, team_name, include_deleted})
            .get(channelShape, path`/teams/name/${team_name}/channels/name/${channel_name}`, {include_deleted}),
    // All three counts are described as numbers, so callers can calculate with them.
    getChannelStats: (channelId: string) =>
        api.get(
            record<ChannelStatsRecord>({member_count: number, guest_count: number, pinnedpost_count: number}),
            path`/channels/${channelId}/stats`,
        ),
    // The time zones are plain strings, described by the same shape as ids.
    getChannelTimezones: (channelId: string) => api.get(list(id), path`/channels/${channelId}/timezones`),
    getChannelMemberCountsByGroup: (channelId: string, include_timezones: boolean) =>
        api.get(list(record<GroupMemberCountRecord>()), path`/channels/${channelId}/member_counts_by_group`, {
            include_timezones,
        }),

    // Every field is optional for the compiler, including `team_id`, which the event then reports
    // as undefined.
    createChannel: (channel: Partial<ChannelRecord>) =>
        api.track('api_channels_create', {team_id: channel.team_id}).post(channelShape, path`/channels`, channel),
    // The body is the bare list of user ids, not an object. The same goes for
    // `createGroupChannel`.
    createDirectChannel: (userIds: string[]) =>
        api.track('api_channels_create_direct').post(channelShape, path`/channels/direct`, userIds),
    createGroupChannel: (userIds: string[]) =>
        api.track('api_channels_create_group').post(channelShape, path`/channels/group`, userIds),
    // Sends the whole record, and takes the id in the path from it. `patchChannel` takes the id
    // separately and sends only the fields to change.
    updateChannel: (channel: ChannelRecord) =>
        api
            .track('api_channels_update', {channel_id: channel.id})
            .put(channelShape, path`/channels/${channel.id}`, channel),
    patchChannel: (channel_id: string, patch: Partial<ChannelRecord>) =>
        api.track('api_channels_patch', {channel_id}).put(channelShape, path`/channels/${channel_id}/patch`, patch),
    updateChannelPrivacy: (channel_id: string, privacy: string) =>
        api
            .track('api_channels_update_privacy', {channel_id, privacy})
            .put(channelShape, path`/channels/${channel_id}/privacy`, {privacy}),
    // Has an endpoint of its own and no body, unlike `updateChannelPrivacy`, which sends the
    // wanted privacy.
    convertChannelToPrivate: (channel_id: string) =>
        api
            .track('api_channels_convert_to_private', {channel_id})
            .post(channelShape, path`/channels/${channel_id}/convert`),
    // Archives the channel; `unarchiveChannel` brings it back. Neither returns the channel, so
    // callers get no updated record from them.
    deleteChannel: (channel_id: string) =>
        api.track('api_channels_delete', {channel_id}).delete(noData, path`/channels/${channel_id}`),
    unarchiveChannel: (channel_id: string) =>
        api.track('api_channels_unarchive', {channel_id}).post(noData, path`/channels/${channel_id}/restore`),
});
