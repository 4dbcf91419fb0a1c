import {isChannelMuted} from '@/model/channels/channels';
import type {CountedPost} from '@/model/channels/types';
import {isPostEphemeral, shouldIgnorePost} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import type {UnreadFields} from '@/model/teams/types';
import type {Action} from '@/store/actions';
import {type ChannelWithMember, getMyChannelWithMember} from '@/store/selectors/channels/channel_lists';
import {getMyChannelMember, getStoredChannel} from '@/store/selectors/channels/channels';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {filterMentions, filterRootPosts, getUncountedPosts} from '@/store/slices/channels/counted_posts';
import {myChannelMembers} from '@/store/slices/channels/my_channel_members';
import {countUnreadInChannel} from '@/store/slices/teams/team_unread_counts';
import type {GlobalState} from '@/store/state';

/* Actions that keep the unread counts of a channel and of its team in step. */

type Counts = Partial<UnreadFields>;

const negate = (counts: Counts): Counts =>
    Object.fromEntries(Object.entries(counts).map(([field, count]) => [field, -count]));

/** The current team needs no action, because its counts are computed from its channels. */
const teamUnreadsChanged = (state: GlobalState, team_id = '', ...changes: Counts[]): Action[] =>
    team_id && team_id !== getCurrentTeamId(state)
        ? changes.map(counts => ({type: 'TEAM_UNREADS_CHANGED', data: {...counts, team_id}}))
        : [];

const unreadIn = ({channel, member}: ChannelWithMember): Counts => countUnreadInChannel(channel, member);

/**
 * Returns the actions that add unread posts to the counts of a team, unless they are counted already. None for the
 * current team, whose counts are computed from its channels. In a muted channel, only posts that mention the user
 * count.
 */
export function teamPostsCounted(state: GlobalState, channelId: string, posts: CountedPost[], teamId = ''): Action[] {
    const added = getUncountedPosts(state.entities.channels, channelId, posts);
    const messages = isChannelMuted(getMyChannelMember(state, channelId)) ? [] : added;
    const mentions = filterMentions(added);
    const unread = {
        msg_count: messages.length,
        msg_count_root: filterRootPosts(messages).length,
        mention_count: mentions.length,
        mention_count_root: filterRootPosts(mentions).length,
    };
    return added.length ? teamUnreadsChanged(state, teamId, unread) : [];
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

/** Returns the actions that mark a channel as read: completely, or up to a time of the server's clock. */
export function channelRead(state: GlobalState, channelId: string, until?: number): Action[] {
    const mine = getMyChannelWithMember(state, channelId);
    const {channels} = state.entities;
    const read: Action = {type: 'CHANNEL_READ', data: {channelId, until}};
    const member = myChannelMembers(channels.myMembers, read, channels)[channelId];
    return mine && member
        ? [
              read,
              ...teamUnreadsChanged(
                  state,
                  mine.channel.team_id,
                  unreadIn({channel: mine.channel, member}),
                  negate(unreadIn(mine)),
              ),
          ]
        : [];
}

/**
 * Returns the actions that remove the membership and the posts of a channel that the user has left, and subtract its
 * unread posts from the counts of the team. Only a private channel is removed itself.
 */
export function channelLeft(state: GlobalState, id: string): Action[] {
    const channel = getStoredChannel(state, id);
    const mine = getMyChannelWithMember(state, id);
    const user_id = getCurrentUserId(state);
    return channel
        ? [
              ...(mine ? teamUnreadsChanged(state, channel.team_id, negate(unreadIn(mine))) : []),
              {type: 'LEAVE_CHANNEL', data: {id, user_id, team_id: channel.team_id, type: channel.type}},
          ]
        : [];
}

/** Returns the actions that store a channel with the user's membership, and update the counts of the team. */
export function receivedMyChannel(state: GlobalState, mine: ChannelWithMember): Action[] {
    const {channel, member} = mine;
    const stored = getMyChannelWithMember(state, channel.id);
    return [
        {type: 'RECEIVED_CHANNEL', data: channel},
        {type: 'RECEIVED_MY_CHANNEL_MEMBER', data: member},
        ...teamUnreadsChanged(state, channel.team_id, unreadIn(mine), stored ? negate(unreadIn(stored)) : {}),
    ];
}
