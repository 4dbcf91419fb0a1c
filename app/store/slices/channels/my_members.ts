/*
 * Holds the user's channel memberships by channel id and works out how many posts and mentions
 * each has left unread. Records come whole from the server, or change piecemeal through settings,
 * read marks and newly counted posts. For the last two, the handlers also take the channels state
 * from before the action, because its totals and tallies tell which posts are unread or not yet
 * counted. Reading moves the seen counts up and the mention counts down, and only marking a post
 * unread sets them to given values.
 */
import type {ChannelMemberRecord} from '@/model/channels/types';
import {NotificationLevels} from '@/model/views';
import type {ChannelsState} from '@/store/state';
import type {ById} from '@/utils/records';
import {drop, merge, patch, put, putAll, update} from '@/utils/records';
import type {ActionOf} from '../../actions';
import {slice} from '../../slice';
import {mentionsIn, rootsOf, tallyOf, toldSince, uncounted} from './tallies';

type Members = ById<ChannelMemberRecord>;

const channelOf = (member: ChannelMemberRecord) => member.channel_id;

/** The received memberships, in place of all those in the given channels. */
function replace(members: Members, channelIds: string[], received: ChannelMemberRecord[]): Members {
    // Only listed channels that are absent from the answer are dropped. With a and b listed and
    // members received for b and c, a goes, b is replaced and c is added.
    const current = new Set(received.map(channelOf));
    return putAll(drop(members, ...channelIds.filter(id => !current.has(id))), received, channelOf);
}

/** Settings and times may arrive before the membership itself, which then takes the place of what they left. */
const note = (members: Members, channelId: string, change: Partial<ChannelMemberRecord>): Members =>
    put(members, channelId, merge(members[channelId] ?? ({} as ChannelMemberRecord), change));

/** What was read stays so, when it is told again that an earlier part was. */
function read(members: Members, {data}: ActionOf<'CHANNEL_READ'>, before?: ChannelsState): Members {
    // Without a time the whole channel counts as read: no post is later than infinity, so nothing
    // is unread.
    const {channelId, until = Number.POSITIVE_INFINITY} = data;
    // For an unknown channel the totals are zero, and Math.max below then leaves the member's seen
    // counts as they are.
    const {total_msg_count = 0, total_msg_count_root = 0, last_post_at = 0} = before?.channels[channelId] ?? {};
    // A post made exactly at this time counts as read, as toldSince keeps only later ones.
    const unread = toldSince(tallyOf(before, channelId).recent, until);
    const mentions = mentionsIn(unread);
    // With 50 posts in total and recent ones at times 10, 20 and 30, reading until 20 leaves one
    // unread and raises msg_count to 49. A member already at 50 stays there, since seen counts
    // only rise here and mention counts only fall.
    return update(members, channelId, member => ({
        msg_count: Math.max(member.msg_count, total_msg_count - unread.length),
        msg_count_root: Math.max(member.msg_count_root, total_msg_count_root - rootsOf(unread).length),
        mention_count: Math.min(member.mention_count, mentions.length),
        mention_count_root: Math.min(member.mention_count_root, rootsOf(mentions).length),
        // The device's own clock may be wrong.
        last_viewed_at: Math.max(member.last_viewed_at || 0, Math.min(until, last_post_at)),
    }));
}

/** The signed-in user's memberships, each with how many of its channel's posts the user has seen. */
export const myMembers = slice<Members, [before?: ChannelsState]>(
    {},
    {
        RECEIVED_MY_CHANNEL_MEMBER: (members, {data}) => putAll(members, [data], channelOf),
        RECEIVED_MY_CHANNEL_MEMBERS: (members, {data, remove = []}) => replace(members, remove, data),
        // Only a sync drops the team's channels that the answer lacks. Otherwise the received
        // members are just added or replaced.
        RECEIVED_MY_CHANNELS_WITH_MEMBERS: (members, {data: {channelMembers, sync, teamChannels = []}}) =>
            replace(members, sync ? teamChannels : [], channelMembers),
        RECEIVED_CHANNEL_PROPS: (members, {data: {channel_id, notifyProps}}) =>
            note(members, channel_id, {notify_props: notifyProps}),
        // Muting changes mark_unread alone, so the spread must stay to keep the other notification
        // settings.
        SET_CHANNEL_MUTED: (members, {data: {channelId, muted}}) =>
            update(members, channelId, ({notify_props}) => ({
                notify_props: {
                    ...notify_props,
                    mark_unread: muted ? NotificationLevels.MENTION : NotificationLevels.ALL,
                },
            })),
        RECEIVED_LAST_VIEWED_AT: (members, {data: {channel_id, last_viewed_at}}) =>
            note(members, channel_id, {last_viewed_at}),
        POSTS_COUNTED: (members, {data: {channelId, posts}}, before) => {
            // The tallies take in these posts during the same action, so this has to ask the state
            // before it. Against the later state each post would look counted already and its
            // mention would be lost. A post told twice adds its mention once.
            const mentions = mentionsIn(uncounted(before, channelId, posts));
            // Only mentions change here: msg_count is about seen posts, and a new post isn't seen
            // until CHANNEL_READ.
            return mentions.length
                ? update(members, channelId, ({mention_count, mention_count_root}) => ({
                      mention_count: mention_count + mentions.length,
                      mention_count_root: mention_count_root + rootsOf(mentions).length,
                  }))
                : members;
        },
        CHANNEL_READ: read,
        // These values replace the stored ones without Math.max or Math.min, because marking a
        // post unread must be able to lower msg_count and raise mention_count.
        POST_UNREAD_SUCCESS: (members, {data}) =>
            patch(members, data.channelId, {
                msg_count: data.msgCount,
                msg_count_root: data.msgCountRoot,
                mention_count: data.mentionCount,
                mention_count_root: data.mentionCountRoot,
                last_viewed_at: data.lastViewedAt,
            }),
        LEAVE_CHANNEL: (members, {data}) => drop(members, data.id),
    },
);
