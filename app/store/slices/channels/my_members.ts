import type {ChannelMemberRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import type {ById} from '@/utils/records';
import {drop, merge, patch, put, putAll, update} from '@/utils/records';
import type {UnreadChange} from '../../actions';
import {slice} from '../../slice';

type Members = ById<ChannelMemberRecord>;

const channelOf = (member: ChannelMemberRecord) => member.channel_id;

/** The received memberships, in place of all those in the given channels. */
function replace(members: Members, channelIds: string[], received: ChannelMemberRecord[]): Members {
    const current = new Set(received.map(channelOf));
    return putAll(drop(members, ...channelIds.filter(id => !current.has(id))), received, channelOf);
}

/** Settings and times may arrive before the membership itself, which then takes the place of what they left. */
const note = (members: Members, channelId: string, change: Partial<ChannelMemberRecord>): Members =>
    put(members, channelId, merge(members[channelId] ?? ({} as ChannelMemberRecord), change));

const seePosts = (members: Members, {data}: {data: UnreadChange}): Members =>
    update(members, data.channelId, ({msg_count, msg_count_root}) => ({
        msg_count: msg_count + data.amount,
        msg_count_root: msg_count_root + data.amountRoot,
    }));

const mention =
    (sign: 1 | -1) =>
    (members: Members, {data}: {data: UnreadChange}): Members =>
        update(members, data.channelId, ({mention_count, mention_count_root}) => ({
            mention_count: Math.max(mention_count + sign * data.amount, 0),
            mention_count_root: Math.max(mention_count_root + sign * data.amountRoot, 0),
        }));

/** The signed-in user's memberships, each with how many of its channel's posts the user has seen. */
export const myMembers = slice<Members>(
    {},
    {
        RECEIVED_MY_CHANNEL_MEMBER: (members, {data}) => putAll(members, [data], channelOf),
        RECEIVED_MY_CHANNEL_MEMBERS: (members, {data, remove = []}) => replace(members, remove, data),
        RECEIVED_MY_CHANNELS_WITH_MEMBERS: (members, {data: {channelMembers, sync, teamChannels = []}}) =>
            replace(members, sync ? teamChannels : [], channelMembers),
        RECEIVED_CHANNEL_PROPS: (members, {data: {channel_id, notifyProps}}) =>
            note(members, channel_id, {notify_props: notifyProps}),
        SET_CHANNEL_MUTED: (members, {data: {channelId, muted}}) =>
            update(members, channelId, ({notify_props}) => ({
                notify_props: {...notify_props, mark_unread: muted ? General.MENTION : 'all'},
            })),
        RECEIVED_LAST_VIEWED_AT: (members, {data: {channel_id, last_viewed_at}}) =>
            note(members, channel_id, {last_viewed_at}),
        // A plain post in a muted channel counts as seen.
        INCREMENT_UNREAD_MSG_COUNT: (members, action) =>
            action.data.onlyMentions ? seePosts(members, action) : members,
        DECREMENT_UNREAD_MSG_COUNT: seePosts,
        INCREMENT_UNREAD_MENTION_COUNT: mention(1),
        DECREMENT_UNREAD_MENTION_COUNT: mention(-1),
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
