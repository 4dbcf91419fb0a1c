import {getUserIdFromChannelName, isDirectChannel} from '@/model/channels/channels';
import type {FileLimits} from '@/model/composer/file_limits';
import {MAX_MESSAGE_LENGTH_FALLBACK, type SendContext} from '@/model/composer/plan_send';
import type {DraftFile, DraftTarget} from '@/model/drafts';
import {getAllowedServerMaxFileSize, getMaxFileCount} from '@/model/files/uploads';
import {isPostPendingOrFailed} from '@/model/posts/posts';
import {Permissions} from '@/model/roles/permissions';
import {NOTIFY_ALL_MEMBERS} from '@/model/views';
import {getChannel, getTeamIdOfChannel} from '@/store/selectors/channels/channels';
import {isChannelReadOnlyById} from '@/store/selectors/channels/default_channel';
import {canUploadFilesOnMobile, getConfig, getServerVersion} from '@/store/selectors/config';
import {createSelector} from '@/store/selectors/create_selector';
import {getCurrentUserId} from '@/store/selectors/current';
import {isTimezoneEnabled} from '@/store/selectors/settings/timezone';
import {getAssociatedGroupsForReferenceMap} from '@/store/selectors/users/groups';
import {haveIChannelPermission} from '@/store/selectors/users/roles';
import {getStatusForUserId, getUser} from '@/store/selectors/users/users';
import {selectDraft} from '@/store/selectors/views';
import type {GlobalState} from '@/store/state';

/* Selectors for the composer of a channel or thread. */

const NO_FILES: DraftFile[] = [];

export const selectFilesFromDraft = (state: GlobalState, {channelId, rootId}: DraftTarget): DraftFile[] =>
    selectDraft(state, channelId, rootId)?.files ?? NO_FILES;

/** The number of characters that the server accepts in a message. */
export const getMaxMessageLength = (state: GlobalState): number =>
    Number.parseInt(getConfig(state).MaxPostSize ?? '', 10) || MAX_MESSAGE_LENGTH_FALLBACK;

export const getFileLimits = createSelector(
    [canUploadFilesOnMobile, getServerVersion, getConfig],
    (areAllowed, version, config): FileLimits => ({
        areAllowed,
        maxCount: getMaxFileCount(version),
        maxSize: getAllowedServerMaxFileSize(config),
    }),
);

/** Whether a form has an unsaved edit of a message, and nobody has edited that since. */
function isUnsavedEdit({entities}: GlobalState, formId: string): boolean {
    const [form, postId = '', editAt] = formId.split(' ');
    const post = entities.posts.posts.get(postId);
    return form === 'edit_post' && (!post || String(post.edit_at) === editAt);
}

/** Whether there are messages, edits or files that would be lost if the user signed out. */
export function hasUnsentMessages(state: GlobalState): boolean {
    const {entities, views} = state;
    const drafts = [...Object.values(views.channel.drafts), ...Object.values(views.thread.drafts)];
    return (
        drafts.some(({draft = '', files = []}) => draft.trim() || files.length) ||
        Object.keys(views.formTexts).some(formId => isUnsavedEdit(state, formId)) ||
        entities.posts.posts.values().some(isPostPendingOrFailed)
    );
}

/** Whether the user has a permission in a channel. True until the user's roles are loaded. */
const hasChannelPermission = (state: GlobalState, channelId: string, permission: string): boolean =>
    haveIChannelPermission(state, {
        team: getChannel(state, channelId)?.team_id,
        channel: channelId,
        permission,
        default: true,
    });

export type Writability = 'writable' | 'archived' | 'deactivated' | 'read_only';

/** Whether the user can post in a channel, or the reason why not. A channel that is not stored counts as writable. */
export function getWritability(state: GlobalState, channelId: string): Writability {
    const channel = getChannel(state, channelId);
    if (!channel) {
        return 'writable';
    }
    if (isDirectChannel(channel)) {
        const teammate = getUser(state, getUserIdFromChannelName(getCurrentUserId(state), channel.name));
        if (teammate?.delete_at) {
            return 'deactivated';
        }
    }
    if (channel.delete_at) {
        return 'archived';
    }
    return isChannelReadOnlyById(state, channelId) || !hasChannelPermission(state, channelId, Permissions.CREATE_POST)
        ? 'read_only'
        : 'writable';
}

/** Whether the question before a message notifies the whole channel mentions the time zones of the members. */
export const asksWithTimezones = (state: GlobalState, channelId: string): boolean =>
    getConfig(state).EnableConfirmNotificationsToChannel === 'true' &&
    isTimezoneEnabled(state) &&
    (state.entities.channels.stats[channelId]?.member_count ?? 0) > NOTIFY_ALL_MEMBERS;

/** The groups that the user can mention in a channel, by their mention. */
const getMentionableGroups = (state: GlobalState, channelId: string): SendContext['groups'] =>
    hasChannelPermission(state, channelId, Permissions.USE_GROUP_MENTIONS)
        ? getAssociatedGroupsForReferenceMap(state, getTeamIdOfChannel(state, channelId), channelId)
        : new Map();

/** Whether the app may ask before a message notifies the members of a group. */
export const asksAboutGroups = (state: GlobalState, channelId: string): boolean =>
    getConfig(state).EnableConfirmNotificationsToChannel === 'true' && getMentionableGroups(state, channelId).size > 0;

/** The settings and permissions that are checked before a draft is sent. */
export function getSendContext(state: GlobalState, {channelId}: DraftTarget): SendContext {
    return {
        maxMessageLength: getMaxMessageLength(state),
        isOutOfOffice: getStatusForUserId(state, getCurrentUserId(state)) === 'ooo',
        confirmsMentions: getConfig(state).EnableConfirmNotificationsToChannel === 'true',
        mayMentionChannel: hasChannelPermission(state, channelId, Permissions.USE_CHANNEL_MENTIONS),
        memberCount: state.entities.channels.stats[channelId]?.member_count,
        groups: getMentionableGroups(state, channelId),
    };
}
