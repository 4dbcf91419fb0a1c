/*
 * Tracks membership in four maps from a team or channel id to a set of user ids. Both slices of a
 * pair handle single-user actions such as `RECEIVED_PROFILE_IN_TEAM`, so one dispatch adds the
 * user to one set and removes the same user from its opposite. The small handlers above the slices
 * are shared: which one an action gets decides whether it adds, removes or replaces ids.
 */
import {byId} from '@/utils/records';
import type {SetsById} from '@/utils/sets';
import {addMembers, removeEverywhere, removeMembers} from '@/utils/sets';
import type {ActionPayloads} from '../../actions';
import {slice} from '../../slice';

/* The ids of the known members and non-members of each team and channel. */

type UserIn = ActionPayloads['RECEIVED_PROFILE_IN_TEAM'];
type UsersIn = ActionPayloads['RECEIVED_PROFILES_LIST_IN_TEAM'];
type ProfilesIn = ActionPayloads['RECEIVED_PROFILES_IN_TEAM'];
type HiddenUser = ActionPayloads['PROFILE_NO_LONGER_VISIBLE'];

/**
 * Channel slices use this handler too, so `data.id` is a team id or a channel id, and the channel
 * payloads must keep the shape of the team ones.
 */
const addOne = (sets: SetsById, {data}: UserIn) => addMembers(sets, data.id, [data.user_id]);
const removeOne = (sets: SetsById, {data}: UserIn) => removeMembers(sets, data.id, [data.user_id]);
/**
 * Without a list, the same `sets` object comes back and the slice doesn't change.
 */
const addList = (sets: SetsById, {id, data}: UsersIn) => (data ? addMembers(sets, id, data.map(byId)) : sets);
const removeList = (sets: SetsById, {id, data}: UsersIn) => (data ? removeMembers(sets, id, data.map(byId)) : sets);
/**
 * Forgets the former ids under this key only: {t: {a, b}} with the users [c] becomes {t: {c}}. An
 * empty list is truthy, so it leaves an empty set.
 */
const replace = (sets: SetsById, {id, data}: UsersIn) => (data ? {...sets, [id]: new Set(data.map(byId))} : sets);
/**
 * `data` must be keyed by user id, because the keys are what is stored.
 */
const addKeys = (sets: SetsById, {id, data}: ProfilesIn) => addMembers(sets, id, Object.keys(data));
const removeUser = (sets: SetsById, {data}: HiddenUser) => removeEverywhere(sets, data.user_id);

export const profilesInTeam = slice<SetsById>(
    {},
    {
        RECEIVED_PROFILE_IN_TEAM: addOne,
        RECEIVED_PROFILES_LIST_IN_TEAM: addList,
        RECEIVED_PROFILES_IN_TEAM: addKeys,
        RECEIVED_PROFILE_NOT_IN_TEAM: removeOne,
        RECEIVED_PROFILES_LIST_NOT_IN_TEAM: removeList,
        PROFILE_NO_LONGER_VISIBLE: removeUser,
    },
);

export const profilesNotInTeam = slice<SetsById>(
    {},
    {
        RECEIVED_PROFILE_NOT_IN_TEAM: addOne,
        RECEIVED_PROFILES_LIST_NOT_IN_TEAM: addList,
        RECEIVED_PROFILES_LIST_NOT_IN_TEAM_AND_REPLACE: replace,
        RECEIVED_PROFILE_IN_TEAM: removeOne,
        RECEIVED_PROFILES_LIST_IN_TEAM: removeList,
        PROFILE_NO_LONGER_VISIBLE: removeUser,
    },
);

export const profilesInChannel = slice<SetsById>(
    {},
    {
        RECEIVED_PROFILE_IN_CHANNEL: addOne,
        RECEIVED_PROFILES_LIST_IN_CHANNEL: addList,
        RECEIVED_PROFILES_IN_CHANNEL: addKeys,
        // Each entry builds on the result of the one before, so two entries for the same channel
        // add up.
        RECEIVED_BATCHED_PROFILES_IN_CHANNEL: (sets, {data = []}) =>
            data.reduce((next, {data: {channelId, users}}) => addMembers(next, channelId, users.map(byId)), sets),
        RECEIVED_PROFILE_NOT_IN_CHANNEL: removeOne,
        // The channel is in `channel_id` here, not in `id`, so `removeOne` doesn't fit.
        CHANNEL_MEMBER_REMOVED: (sets, {data}) => removeMembers(sets, data.channel_id, [data.user_id]),
        PROFILE_NO_LONGER_VISIBLE: removeUser,
    },
);

export const profilesNotInChannel = slice<SetsById>(
    {},
    {
        RECEIVED_PROFILE_NOT_IN_CHANNEL: addOne,
        RECEIVED_PROFILES_LIST_NOT_IN_CHANNEL: addList,
        RECEIVED_PROFILES_NOT_IN_CHANNEL: addKeys,
        RECEIVED_PROFILES_LIST_NOT_IN_CHANNEL_AND_REPLACE: replace,
        RECEIVED_PROFILE_IN_CHANNEL: removeOne,
        CHANNEL_MEMBER_ADDED: (sets, {data}) => removeMembers(sets, data.channel_id, [data.user_id]),
        PROFILE_NO_LONGER_VISIBLE: removeUser,
    },
);
