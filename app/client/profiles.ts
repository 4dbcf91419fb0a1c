/*
 * Requests lists of users. Most operations use the one `/users` route, where parameters such as
 * `in_team` or `not_in_channel` choose the list, while ids and usernames go into the body of a
 * POST. Each operation calls `api.track` before its request, and the users in the response are
 * checked with `userShape`.
 */
import {PER_PAGE_DEFAULT} from './constants';
import type {ClientCore} from './core';
import {path} from './path';
import type {Query} from './query';
import {userShape} from './response_shapes';
import {list, table} from './shape';

interface ChannelPlace {
    team_id: string;
    channel_id: string;
    group_constrained?: boolean | null;
}

/**
 * Operations that return lists of users: by page, team, channel, ids or usernames. Single users and searches are in
 * `UsersMixin`.
 */
export const ProfilesMixin = (api: ClientCore) => ({
    // The options come last, so they can replace the page: `getProfiles(2, 60, {page: 0})`
    // requests page 0.
    getProfiles: (page = 0, per_page = PER_PAGE_DEFAULT, options: Query = {}) =>
        api.track('api_profiles_get').get(list(userShape), path`/users`, {page, per_page, ...options}),
    // The ids are the body and the options the query, as in `/users/ids?since=1`.
    getProfilesByIds: (userIds: string[], options: Query = {}) =>
        api.track('api_profiles_get_by_ids').post(list(userShape), path`/users/ids`, userIds, options),
    getProfilesByUsernames: (usernames: string[]) =>
        api.track('api_profiles_get_by_usernames').post(list(userShape), path`/users/usernames`, usernames),
    // Here the options are spread first, so an `in_team` among them can't replace the argument.
    // The page and sorting are taken out of them to get defaults.
    getProfilesInTeam: (team_id: string, {page = 0, per_page = PER_PAGE_DEFAULT, sort = '', ...options}: Query = {}) =>
        api
            .track('api_profiles_get_in_team', {team_id, sort})
            .get(list(userShape), path`/users`, {...options, in_team: team_id, page, per_page, sort}),
    // False and null both become undefined, which leaves `group_constrained` out of the URL. The
    // event keeps the value as passed.
    getProfilesNotInTeam: (
        team_id: string,
        group_constrained?: boolean | null,
        page = 0,
        per_page = PER_PAGE_DEFAULT,
    ) =>
        api.track('api_profiles_get_not_in_team', {team_id, group_constrained}).get(list(userShape), path`/users`, {
            not_in_team: team_id,
            page,
            per_page,
            group_constrained: group_constrained || undefined,
        }),
    getProfilesWithoutTeam: (page = 0, per_page = PER_PAGE_DEFAULT, options: Query = {}) =>
        api
            .track('api_profiles_get_without_team')
            .get(list(userShape), path`/users`, {...options, without_team: 1, page, per_page}),
    getProfilesInChannel: (channel_id: string, page = 0, per_page = PER_PAGE_DEFAULT, sort = '') =>
        api
            .track('api_profiles_get_in_channel', {channel_id})
            .get(list(userShape), path`/users`, {in_channel: channel_id, page, per_page, sort}),
    // The response is a table from channel id to the users of that channel, not a single list.
    getProfilesInGroupChannels: (channelsIds: string[]) =>
        api
            .track('api_profiles_get_in_group_channels', {channelsIds})
            .post(table(list(userShape)), path`/users/group_channels`, channelsIds),
    getProfilesNotInChannel: (
        {team_id, channel_id, group_constrained}: ChannelPlace,
        page = 0,
        per_page = PER_PAGE_DEFAULT,
    ) =>
        api
            .track('api_profiles_get_not_in_channel', {team_id, channel_id, group_constrained})
            .get(list(userShape), path`/users`, {
                in_team: team_id,
                not_in_channel: channel_id,
                page,
                per_page,
                group_constrained: group_constrained || undefined,
            }),
});
