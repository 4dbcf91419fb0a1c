import {General} from '@/model/general';
import type {GroupRecord} from '@/model/groups';
import {getSuggestionsSplitByMultiple} from '@/model/users/users';
import {getStoredChannel} from '@/store/selectors/channels/channels';
import {createSelector} from '@/store/selectors/create_selector';
import {getCurrentUserLocale} from '@/store/selectors/settings/i18n';
import type {GlobalState} from '@/store/state';
import {collator} from '@/utils/collation';
import {Types} from '@/utils/empty_function';
import type {ById} from '@/utils/records';

export const getAllGroups = (state: GlobalState): ById<GroupRecord> => state.entities.groups.groups;

/** The groups of the user by id. Groups that the user has left may still be among them. */
export const getMyGroups = (state: GlobalState): ById<GroupRecord> => state.entities.groups.myGroups;

const isMentionable = ({allow_reference, delete_at}: GroupRecord) => Boolean(allow_reference) && delete_at === 0;

type GroupIds = (state: GlobalState, id: string) => string[];

const idsInTeam: GroupIds = (state, teamId) =>
    state.entities.teams.groupsAssociatedToTeam[teamId]?.ids ?? Types.EMPTY_ARRAY;

const idsInChannel: GroupIds = (state, channelId) =>
    state.entities.channels.groupsAssociatedToChannel[channelId]?.ids ?? Types.EMPTY_ARRAY;

/** Creates the selectors for the groups of a team or of a channel. "For reference" means that they can be mentioned. */
const groupsBy = (groupIds: GroupIds) => {
    const select = (test: (isAssociated: boolean, group: GroupRecord) => boolean) =>
        createSelector([getAllGroups, groupIds], (groups, ids) => {
            const associated = new Set(ids);
            return Object.values(groups).filter(group => test(associated.has(group.id), group));
        });
    return {
        getAssociated: select(isAssociated => isAssociated),
        getNotAssociated: select(isAssociated => !isAssociated),
        getForReference: select((isAssociated, group) => isAssociated && isMentionable(group)),
    };
};

/** The groups that are linked to a team, those that are not, and the linked ones that can be mentioned. */
export const {
    getAssociated: getGroupsAssociatedToTeam,
    getNotAssociated: getGroupsNotAssociatedToTeam,
    getForReference: getGroupsAssociatedToTeamForReference,
} = groupsBy(idsInTeam);

/** The groups that are linked to a channel, those that are not, and the linked ones that can be mentioned. */
export const {
    getAssociated: getGroupsAssociatedToChannel,
    getNotAssociated: getGroupsNotAssociatedToChannel,
    getForReference: getGroupsAssociatedToChannelForReference,
} = groupsBy(idsInChannel);

/** All groups that can be mentioned, linked to a team or channel or not. */
export const getAllAssociatedGroupsForReference = createSelector([getAllGroups], groups =>
    Object.values(groups).filter(isMentionable),
);

const getGroupsOfBothForReference = createSelector(
    [
        (state: GlobalState, _teamId: string, channelId: string) =>
            getGroupsAssociatedToChannelForReference(state, channelId),
        getGroupsAssociatedToTeamForReference,
    ],
    (inChannel, inTeam) => [...new Set([...inChannel, ...inTeam])],
);

/** In a group-constrained team or channel, only its own groups can be mentioned. */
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

/** The groups that can be mentioned in a channel, sorted by name. */
export const getAssociatedGroupsForReference = createSelector(
    [selectMentionable, (state: GlobalState) => getCurrentUserLocale(state)],
    (groups, locale) => groups.toSorted((a, b) => collator(locale).compare(a.name, b.name)),
);

/** Finds groups by the beginning of their display name, their name or a part of the name. */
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

/** The groups that can be mentioned in a channel, by mention: "@developers". */
export const getAssociatedGroupsForReferenceMap = createSelector(
    [getAssociatedGroupsForReference],
    groups => new Map(groups.map(group => [`@${group.name}`, group])),
);
/** The groups that can be mentioned in a channel, by name: "developers". */
export const getAssociatedGroupsByName = createSelector([getAssociatedGroupsForReference], byName);
/** All groups that can be mentioned, by name. */
export const getAllGroupsForReferenceByName = createSelector([getAllAssociatedGroupsForReference], byName);

/** The user's groups that can be mentioned. */
export const getMyAllowReferencedGroups = createSelector([getMyGroups], groups =>
    Object.values(groups).filter(isMentionable),
);

/** The user's groups that can be mentioned in a channel. */
export const getMyGroupsAssociatedToChannelForReference = createSelector(
    [getMyAllowReferencedGroups, getAssociatedGroupsByName],
    (mine, mentionable) => mine.filter(({name}) => mentionable.has(name)),
);
