/*
 * Keeps the signed-in user's membership in each channel, keyed by channel id. Received memberships
 * replace the stored ones, while counted posts, reads and settings change single fields. The read
 * counts here have meaning only next to the totals in the `channels` slice: the difference is what
 * is unread. Both slices therefore pick the new posts with `getUncountedPosts` from the same
 * `before`, the state before the action, so the order in which the slices run doesn't matter.
 */
import type {ChannelMemberRecord} from '@/model/channels/types';
import {NotificationLevels} from '@/model/views';
import type {ChannelsState} from '@/store/state';
import type {ById} from '@/utils/records';
import {drop, merge, patch, put, putAll, update} from '@/utils/records';
import type {ActionOf} from '../../actions';
import {slice} from '../../slice';
import {filterMentions, filterNewerPosts, filterRootPosts, getCountedPosts, getUncountedPosts} from './counted_posts';

type Members = ById<ChannelMemberRecord>;

const channelOf = (member: ChannelMemberRecord) => member.channel_id;

/** Stores the received memberships and removes those in the given channels that were not received. */
function replace(members: Members, channelIds: string[], received: ChannelMemberRecord[]): Members {
    // If `public` and `private` are given and just `public` is received, `private` is dropped. A
    // stored channel that isn't in `channelIds` stays in any case.
    const current = new Set(received.map(channelOf));
    return putAll(drop(members, ...channelIds.filter(id => !current.has(id))), received, channelOf);
}

/** Creates an incomplete membership if none is stored. The complete one replaces it when it arrives. */
const patchMember = (members: Members, channelId: string, change: Partial<ChannelMemberRecord>): Members =>
    put(members, channelId, merge(members[channelId] ?? ({} as ChannelMemberRecord), change));

/** Marks the channel as read up to `until`. Never makes a post unread again. */
function markRead(members: Members, {data}: ActionOf<'CHANNEL_READ'>, before?: ChannelsState): Members {
    const {channelId, until} = data;
    const {total_msg_count = 0, total_msg_count_root = 0, last_post_at = 0} = before?.channels[channelId] ?? {};
    // Without `until`, the limit is infinite and no post remains unread. Otherwise the remembered
    // posts after it do.
    const unread = filterNewerPosts(getCountedPosts(before, channelId).recent, until ?? Number.POSITIVE_INFINITY);
    const mentions = filterMentions(unread);
    // With 12 posts in total, one of them after `until`, 12 - 1 = 11 are read. If 12 were read
    // already, `Math.max` keeps 12. The mentions work the other way round: they can only fall, to
    // at most the number among the unread posts.
    return update(members, channelId, member => ({
        msg_count: Math.max(member.msg_count, total_msg_count - unread.length),
        msg_count_root: Math.max(member.msg_count_root, total_msg_count_root - filterRootPosts(unread).length),
        mention_count: Math.min(member.mention_count, mentions.length),
        mention_count_root: Math.min(member.mention_count_root, filterRootPosts(mentions).length),
        // The current time would also mark missing posts as read, which the user has not seen yet.
        last_viewed_at: Math.max(member.last_viewed_at || 0, until ?? last_post_at),
    }));
}

/** The signed-in user's memberships, with the number of posts read in each channel. */
export const myChannelMembers = slice<Members, [before?: ChannelsState]>(
    {},
    {
        RECEIVED_MY_CHANNEL_MEMBER: (members, {data}) => putAll(members, [data], channelOf),
        RECEIVED_MY_CHANNEL_MEMBERS: (members, {data, remove = []}) => replace(members, remove, data),
        // Without `sync`, the response may be partial, so a missing membership is no reason to
        // remove it.
        RECEIVED_MY_CHANNELS_WITH_MEMBERS: (members, {data: {channelMembers, sync, teamChannels = []}}) =>
            replace(members, sync ? teamChannels : [], channelMembers),
        RECEIVED_CHANNEL_PROPS: (members, {data: {channel_id, notifyProps}}) =>
            patchMember(members, channel_id, {notify_props: notifyProps}),
        SET_CHANNEL_MUTED: (members, {data: {channelId, muted}}) =>
            update(members, channelId, ({notify_props}) => ({
                notify_props: {
                    ...notify_props,
                    mark_unread: muted ? NotificationLevels.MENTION : NotificationLevels.ALL,
                },
            })),
        RECEIVED_LAST_VIEWED_AT: (members, {data: {channel_id, last_viewed_at}}) =>
            patchMember(members, channel_id, {last_viewed_at}),
        POSTS_COUNTED: (members, {data: {channelId, posts}}, before) => {
            // A post that is reported again is filtered out here, so its mention isn't added
            // twice.
            const added = getUncountedPosts(before, channelId, posts);
            // The user's own posts count as read. The total rises by the same number, so 10 - 7 =
            // 3 unread posts become 11 - 8 = 3. Another user's post raises just the total and thus
            // becomes unread.
            const own = added.filter(({isOwn}) => isOwn);
            const mentions = filterMentions(added);
            // A post that is neither the user's own nor a mention leaves the memberships as they
            // are, and the same object is returned.
            return own.length || mentions.length
                ? update(members, channelId, member => ({
                      msg_count: member.msg_count + own.length,
                      msg_count_root: member.msg_count_root + filterRootPosts(own).length,
                      mention_count: member.mention_count + mentions.length,
                      mention_count_root: member.mention_count_root + filterRootPosts(mentions).length,
                  }))
                : members;
        },
        CHANNEL_READ: markRead,
        // Unlike `markRead`, this overwrites the counts and the time without comparing them,
        // because marking a post as unread has to lower the read counts.
        POST_UNREAD_SUCCESS: (members, {data}) =>
            patch(members, data.channelId, {
                msg_count: data.msgCount,
                msg_count_root: data.msgCountRoot,
                mention_count: data.mentionCount,
                mention_count_root: data.mentionCountRoot,
                last_viewed_at: data.lastViewedAt,
            }),
        // Applies to channels of every type, although the channel's own record is removed just for
        // private ones.
        LEAVE_CHANNEL: (members, {data}) => drop(members, data.id),
    },
);
