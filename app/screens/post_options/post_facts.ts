import {getCachedConfig} from '@platform/managed_config';
import {Client4} from '@/client/client4';
import {isCallPost} from '@/components/post/get_post_row';
import {type PostListLocation, PostListLocations, Posts} from '@/model/posts/constants';
import {isSystemMessage} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import {Permissions} from '@/model/roles/permissions';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentTeamId} from '@/store/selectors/current';
import {selectEmojisCountFromReactions} from '@/store/selectors/emojis/emojis';
import {canDeleteListedPost, canEditPost, canReact, isChannelLocked} from '@/store/selectors/posts/post_permissions';
import {getReactionsForPosts, isPostFlagged} from '@/store/selectors/posts/posts';
import {getMyPreferences, isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getThread} from '@/store/selectors/threads';
import {haveIChannelPermission} from '@/store/selectors/users/roles';
import type {GlobalState} from '@/store/state';

export type PostFacts = ReturnType<typeof getPostFacts>;

/**
 * Returns the state of a post and the permissions of the user, which decide what options the post has. Facts about its
 * thread are only set in the list of a channel, and only with collapsed threads.
 */
export function getPostFacts(state: GlobalState, post: PostRecord, location?: PostListLocation) {
    const {channel_id: channelId} = post;
    const channel = state.entities.channels.channels[channelId];
    const team = channel?.team_id || getCurrentTeamId(state);
    const thread =
        location === PostListLocations.CHANNEL && isCollapsedThreadsEnabled(state)
            ? getThread(state, post.id, true)
            : null;
    return {
        isSystem: isSystemMessage(post),
        isDeleted: Boolean(post.delete_at) || post.state === Posts.POST_DELETED,
        isPinned: Boolean(post.is_pinned),
        isSaved: isPostFlagged(post.id, getMyPreferences(state)),
        hasText: Boolean(post.message),
        canCopy: getCachedConfig().copyAndPasteProtection !== 'true',

        isInThread: location === PostListLocations.THREAD,
        hasThread: Boolean(thread),
        isFollowing: Boolean(thread?.is_following),
        hasParticipants: Boolean(thread?.participants?.length),

        isArchived: Boolean(channel?.delete_at),
        /** False for a saved post of a channel that the user has left. */
        isMember: getMyChannelMember(state, channelId) !== undefined,
        isLocked: isChannelLocked(state, channelId),
        canReact: canReact(state, channelId, Permissions.ADD_REACTION),
        canReply: haveIChannelPermission(state, {
            team,
            channel: channelId,
            permission: Permissions.CREATE_POST,
            default: true,
        }),
        // The text of a call's post isn't shown.
        canEdit: canEditPost(state, post, Client4.getEarliestTime(Client4.now())) && !isCallPost(post),
        canDelete: canDeleteListedPost(state, post),
        emojiCount: selectEmojisCountFromReactions(getReactionsForPosts(state).get(post.id)),
    };
}
