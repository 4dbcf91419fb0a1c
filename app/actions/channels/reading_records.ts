import {isChannelMuted} from '@/model/channels/channels';
import type {PostRecord} from '@/model/posts/types';
import type {Action, UnreadChange} from '@/store/actions';
import type {MyChannel} from '@/store/selectors/channel_lists';
import {getAllChannels, getMyChannelMember} from '@/store/selectors/channels';
import {getCurrentUserId} from '@/store/selectors/current';
import {isManuallyUnread} from '@/store/selectors/unreads';
import type {GlobalState} from '@/store/state';

/* What tells the store that the user sees a channel, for actions to dispatch with what else they change. */

/** The channel that counts as read when the user leaves it: none when the user marked it as unread. */
export const readOnLeaving = (state: GlobalState, channelId = ''): string =>
    isManuallyUnread(state, channelId) ? '' : channelId;

/** The user looks at the channel now, which ends a mark as unread. */
export function viewedRecords(state: GlobalState, channelId: string): Action[] {
    const member = getMyChannelMember(state, channelId);
    if (!member) {
        return [];
    }
    const viewed: Action = {type: 'RECEIVED_MY_CHANNEL_MEMBER', data: {...member, last_viewed_at: Date.now()}};
    return isManuallyUnread(state, channelId)
        ? [viewed, {type: 'REMOVE_MANUALLY_UNREAD', data: {channelId}}]
        : [viewed];
}

export const findMyChannel = (state: GlobalState, channelId: string): MyChannel | undefined => {
    const channel = getAllChannels(state)[channelId];
    const member = getMyChannelMember(state, channelId);
    return channel && member && {channel, member};
};

type Amounts = Pick<UnreadChange, 'amount' | 'amountRoot'>;

const NOTHING: Amounts = {amount: 0, amountRoot: 0};

const unreadPosts = ({channel, member}: MyChannel): Amounts => ({
    amount: channel.total_msg_count - member.msg_count,
    amountRoot: channel.total_msg_count_root - member.msg_count_root,
});

const unreadMentions = ({member}: MyChannel): Amounts => ({
    amount: member.mention_count,
    amountRoot: member.mention_count_root,
});

/** All that is unread in the channel by the given state has been read. */
export function readRecords(state: GlobalState, channelId: string): Action[] {
    const mine = findMyChannel(state, channelId);
    if (!mine) {
        return [];
    }
    const where = {teamId: mine.channel.team_id, channelId};
    const posts = {...where, ...unreadPosts(mine)};
    return [
        // The team never counted the plain posts of a muted channel.
        isChannelMuted(mine.member)
            ? {type: 'INCREMENT_UNREAD_MSG_COUNT', data: {...posts, onlyMentions: true}}
            : {type: 'DECREMENT_UNREAD_MSG_COUNT', data: posts},
        {type: 'DECREMENT_UNREAD_MENTION_COUNT', data: {...where, ...unreadMentions(mine)}},
    ];
}

/** The user is in the channel no more, and its team no longer counts what is unread there. */
export function leaveRecords(state: GlobalState, id: string): Action[] {
    const channel = getAllChannels(state)[id];
    const user_id = getCurrentUserId(state);
    return channel
        ? [
              ...readRecords(state, id),
              {type: 'LEAVE_CHANNEL', data: {id, user_id, team_id: channel.team_id, type: channel.type}},
          ]
        : [];
}

/** Counts that the server told since the post was written have it in them. */
export const isCounted = (state: GlobalState, {channel_id, create_at}: PostRecord): boolean =>
    (getAllChannels(state)[channel_id]?.last_post_at ?? 0) >= create_at;

/** A post that the user saw as it came. */
export function seenPostRecords(channelId: string, isRoot: boolean): Action[] {
    const data = {teamId: '', channelId, amount: 1, amountRoot: Number(isRoot)};
    return [
        {type: 'INCREMENT_TOTAL_MSG_COUNT', data},
        {type: 'DECREMENT_UNREAD_MSG_COUNT', data},
    ];
}

/** A channel that is the user's now. Its team counts what is unread there, except for plain posts in muted channels. */
export function myChannelRecords(state: GlobalState, mine: MyChannel): Action[] {
    const {channel, member} = mine;
    const known = findMyChannel(state, channel.id);
    const growth = (count: (mine: MyChannel) => Amounts): UnreadChange => {
        const before = known ? count(known) : NOTHING;
        const now = count(mine);
        return {
            teamId: channel.team_id,
            channelId: channel.id,
            amount: now.amount - before.amount,
            amountRoot: now.amountRoot - before.amountRoot,
        };
    };
    return [
        {type: 'RECEIVED_CHANNEL', data: channel},
        {
            type: 'INCREMENT_UNREAD_MSG_COUNT',
            data: growth(counted => (isChannelMuted(counted.member) ? NOTHING : unreadPosts(counted))),
        },
        {type: 'INCREMENT_UNREAD_MENTION_COUNT', data: growth(unreadMentions)},
        // Last, as its own counts are complete.
        {type: 'RECEIVED_MY_CHANNEL_MEMBER', data: member},
    ];
}
