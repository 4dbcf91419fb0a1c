import type {ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import type {GroupRecord} from '@/model/groups';
import type {MentionKey} from '@/model/users/types';
import {createSelector, createShallowSelector} from '@/store/selectors/create_selector';
import {getCurrentUser} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import {Types} from '@/utils/empty_function';
import {getMyAllowReferencedGroups, getMyGroupsAssociatedToChannelForReference} from './groups';

/** The words that mention the signed-in user, without those for the user's groups. */
export const getCurrentUserMentionKeys = createShallowSelector(
    [
        (state: GlobalState) => getCurrentUser(state)?.notify_props,
        (state: GlobalState) => getCurrentUser(state)?.first_name,
        (state: GlobalState) => `@${getCurrentUser(state)?.username}`,
    ],
    (settings, firstName, ownName): MentionKey[] => {
        if (!settings) {
            return [];
        }
        const keys: MentionKey[] = settings.mention_keys ? settings.mention_keys.split(',').map(key => ({key})) : [];
        if (settings.first_name === 'true' && firstName) {
            keys.push({key: firstName, caseSensitive: true});
        }
        if (settings.channel === 'true') {
            keys.push({key: '@channel'}, {key: '@all'}, {key: '@here'});
        }
        return keys.some(({key}) => key === ownName) ? keys : [...keys, {key: ownName}];
    },
);

const mentionKeys = (groups: GroupRecord[]): MentionKey[] => groups.map(({name}) => ({key: `@${name}`}));

/** The mentions of the user's groups, such as "@developers". */
export const getMyGroupMentionKeys = createSelector([getMyAllowReferencedGroups], mentionKeys);

/** Like `getMyGroupMentionKeys`, but only for groups that can be mentioned in the channel. */
export const getMyGroupMentionKeysForChannel = createSelector(
    [getMyGroupsAssociatedToChannelForReference],
    mentionKeys,
);

/** The words that mention the signed-in user, with those for the user's groups. */
export const getAllUserMentionKeys = createSelector(
    [getCurrentUserMentionKeys, getMyGroupMentionKeys],
    (own, ofGroups) => [...own, ...ofGroups],
);

const EVERYONE = General.SPECIAL_MENTIONS.map(word => `@${word}`);

/**
 * Creates a selector for the words to highlight in a post. The channel is an empty record when it is not loaded.
 * `disableGroupHighlight` leaves out the user's groups, `mentionsDisabled` leaves out "@channel", "@all" and "@here".
 */
export const makeGetMentionKeysForPost = () =>
    createSelector(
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
