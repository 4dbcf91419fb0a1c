import {isChannelMuted} from '@/model/channels/channels';
import type {CountedPost} from '@/model/channels/types';
import {isPostEphemeral, shouldIgnorePost} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import type {Action} from '@/store/actions';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {marksChannelRead} from '@/store/selectors/posts/posts';
import {filterMentions, filterRootPosts, getUncountedPosts} from '@/store/slices/channels/counted_posts';
import type {GlobalState} from '@/store/state';

/*
 * Counts new posts in their channel and its team. After other changes to the counts of another team, such as reading or
 * leaving a channel, recount_teams.ts loads them again.
 */

/**
 * Returns the actions that add unread posts to the counts of a team, unless they are counted already. None for the
 * current team, whose counts are computed from its channels. In a muted channel, only posts that mention the user
 * count.
 */
export function teamPostsCounted(state: GlobalState, channelId: string, posts: CountedPost[], teamId = ''): Action[] {
    const added = getUncountedPosts(state.entities.channels, channelId, posts);
    if (!added.length || !teamId || teamId === getCurrentTeamId(state)) {
        return [];
    }
    const messages = isChannelMuted(getMyChannelMember(state, channelId)) ? [] : added;
    const mentions = filterMentions(added);
    const data = {
        team_id: teamId,
        msg_count: messages.length,
        msg_count_root: filterRootPosts(messages).length,
        mention_count: mentions.length,
        mention_count_root: filterRootPosts(mentions).length,
    };
    return [{type: 'TEAM_UNREADS_CHANGED', data}];
}

interface NewPost {
    post: PostRecord;
    /** The ids of the mentioned users, as a JSON list. */
    mentions?: string;
    /** The user has written or read the post, so it doesn't count as unread in the team. */
    isRead?: boolean;
}

/**
 * Returns the actions that count new posts in their channel and its team. Ephemeral posts are ignored, and messages
 * such as "Ada joined the channel" only change the time of the channel's last post.
 */
export function newPostsCounted(state: GlobalState, channelId: string, newPosts: NewPost[], teamId?: string): Action[] {
    const userId = getCurrentUserId(state);
    const toCountedPost = ({post, mentions}: NewPost): CountedPost => ({
        id: post.id,
        time: post.create_at,
        isRoot: !post.root_id,
        mentionsUser: Boolean(mentions?.includes(userId)),
        isOwn: marksChannelRead(state, post),
    });
    const lasting = newPosts.filter(({post}) => !isPostEphemeral(post));
    const counted = lasting.filter(({post}) => !shouldIgnorePost(post));
    const unread = counted.filter(({isRead}) => !isRead).map(toCountedPost);
    const time = Math.max(...lasting.map(({post}) => post.create_at));
    return [
        ...(lasting.length > counted.length
            ? [{type: 'RECEIVED_CHANNEL_ACTIVITY', data: {channelId, time}} as const]
            : []),
        ...(counted.length
            ? [{type: 'POSTS_COUNTED', data: {channelId, posts: counted.map(toCountedPost)}} as const]
            : []),
        ...teamPostsCounted(state, channelId, unread, teamId),
    ];
}
