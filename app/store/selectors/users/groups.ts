import type {ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import type {GroupRecord} from '@/model/groups';
import type {MentionKey} from '@/model/users/types';
import {getSuggestionsSplitByMultiple} from '@/model/users/users';
import {getStoredChannel} from '@/store/selectors/channels/channels';
import {createSelector, createSharedSelector} from '@/store/selectors/memoize/create';
import {getCurrentUserLocale} from '@/store/selectors/settings/i18n';
import type {GlobalState} from '@/store/state';
import {collator} from '@/utils/collation';
import {Types} from '@/utils/empty_function';
import type {ById} from '@/utils/records';
import {getCurrentUserMentionKeys} from './users';

export const getAllGroups = (state: GlobalState): ById<GroupRecord> => state.entities.groups.groups;

export const getMyGroups = (state: GlobalState): ById<GroupRecord> => state.entities.groups.myGroups;

const isMentionable = ({allow_reference, delete_at}: GroupRecord) => Boolean(allow_reference) && delete_at === 0;

type GroupIds = (state: GlobalState, id: string) => string[];

const idsInTeam: GroupIds = (state, teamId) =>
    state.entities.teams.groupsAssociatedToTeam[teamId]?.ids ?? Types.EMPTY_ARRAY;

const idsInChannel: GroupIds = (state, channelId) =>
    state.entities.channels.groupsAssociatedToChannel[channelId]?.ids ?? Types.EMPTY_ARRAY;

const groupsWhere = (groupIds: GroupIds, rule: (isAssociated: boolean, group: GroupRecord) => boolean) =>
    createSharedSelector([getAllGroups, groupIds], (groups, ids) => {
        const associated = new Set(ids);
        return Object.values(groups).filter(group => rule(associated.has(group.id), group));
    });

const associatedForReference = (isAssociated: boolean, group: GroupRecord) => isAssociated && isMentionable(group);

export const getGroupsAssociatedToTeamForReference = groupsWhere(idsInTeam, associatedForReference);
export const getGroupsAssociatedToChannelForReference = groupsWhere(idsInChannel, associatedForReference);

export const getAllAssociatedGroupsForReference = createSelector([getAllGroups], groups =>
    Object.values(groups).filter(isMentionable),
);

const getGroupsOfBothForReference = createSharedSelector(
    [
        (state: GlobalState, _teamId: string, channelId: string) =>
            getGroupsAssociatedToChannelForReference(state, channelId),
        getGroupsAssociatedToTeamForReference,
    ],
    (inChannel, inTeam) => [...new Set([...inChannel, ...inTeam])],
);

/** A team or channel that admits only members of certain groups leaves only those groups to mention. */
function selectMentionable(state: GlobalState, teamId: string, channelId: string): GroupRecord[] {
    const ofTeam = state.entities.teams.teams[teamId]?.group_constrained;
    const ofChannel = getStoredChannel(state, channelId)?.group_constrained;
    if (ofTeam && ofChannel) {
        return getGroupsOfBothForReference(state, teamId, channelId);
    }
    if (ofTeam) {
        return getGroupsAssociatedToTeamForReference(state, teamId);
    }
    return ofChannel
        ? getGroupsAssociatedToChannelForReference(state, channelId)
        : getAllAssociatedGroupsForReference(state);
}

export const getAssociatedGroupsForReference = createSharedSelector(
    [selectMentionable, (state: GlobalState) => getCurrentUserLocale(state)],
    (groups, locale) => groups.toSorted((a, b) => collator(locale).compare(a.name, b.name)),
);

export function filterGroupsMatchingTerm(groups: GroupRecord[], term: string): GroupRecord[] {
    const prefix = term.toLowerCase().replace(/^@/, '');
    if (!prefix) {
        return groups;
    }
    return groups.filter(({name = '', display_name = ''}) =>
        [
            ...getSuggestionsSplitByMultiple(name.toLowerCase(), General.AUTOCOMPLETE_SPLIT_CHARACTERS),
            display_name.toLowerCase(),
        ].some(text => text.startsWith(prefix)),
    );
}

const byName = (groups: GroupRecord[]) => new Map(groups.map(group => [group.name, group]));

/** By the word that mentions the group, "@" included. */
export const getAssociatedGroupsForReferenceMap = createSharedSelector(
    [getAssociatedGroupsForReference],
    groups => new Map(groups.map(group => [`@${group.name}`, group])),
);
export const getAssociatedGroupsByName = createSharedSelector([getAssociatedGroupsForReference], byName);
export const getAllGroupsForReferenceByName = createSelector([getAllAssociatedGroupsForReference], byName);

const mentionKeys = (groups: GroupRecord[]): MentionKey[] => groups.map(({name}) => ({key: `@${name}`}));

export const getMyAllowReferencedGroups = createSelector([getMyGroups], groups =>
    Object.values(groups).filter(isMentionable),
);
export const getMyGroupMentionKeys = createSelector([getMyAllowReferencedGroups], mentionKeys);

export const getMyGroupsAssociatedToChannelForReference = createSharedSelector(
    [getMyAllowReferencedGroups, getAssociatedGroupsByName],
    (mine, mentionable) => mine.filter(({name}) => mentionable.has(name)),
);
export const getMyGroupMentionKeysForChannel = createSharedSelector(
    [getMyGroupsAssociatedToChannelForReference],
    mentionKeys,
);

export const getAllUserMentionKeys = createSelector(
    [getCurrentUserMentionKeys, getMyGroupMentionKeys],
    (own, ofGroups) => [...own, ...ofGroups],
);

const EVERYONE = General.SPECIAL_MENTIONS.map(word => `@${word}`);

/**
 * The words to highlight in a post. The channel is an empty record where it is not known. Posts that have the same words
 * share one list of them.
 */
export const makeGetMentionKeysForPost = () =>
    createSharedSelector(
        [
            getCurrentUserMentionKeys,
            (state: GlobalState, channel: Partial<ChannelRecord>, disableGroupHighlight = false) => {
                if (disableGroupHighlight) {
                    return Types.EMPTY_ARRAY;
                }
                return channel.id
                    ? getMyGroupMentionKeysForChannel(state, channel.team_id ?? '', channel.id)
                    : getMyGroupMentionKeys(state);
            },
            (_state: GlobalState, _channel: Partial<ChannelRecord>, _disable = false, mentionsDisabled = false) =>
                mentionsDisabled,
        ],
        (own, ofGroups, mentionsDisabled): MentionKey[] => {
            const keys = [...own, ...ofGroups];
            return mentionsDisabled ? keys.filter(({key}) => !EVERYONE.includes(key)) : keys;
        },
    );
