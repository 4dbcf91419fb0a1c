import {isChannelMuted} from '@/model/channels/channels';
import type {CountedPost} from '@/model/channels/types';
import {isPostEphemeral, shouldIgnorePost} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import type {UnreadFields} from '@/model/teams/types';
import type {Action} from '@/store/actions';
import type {MyChannel} from '@/store/selectors/channels/channel_lists';
import {getAllChannels, getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {mentionsIn, rootsOf, uncounted} from '@/store/slices/channels/tallies';
import {unreadInChannel} from '@/store/slices/teams/channel_unreads';
import type {GlobalState} from '@/store/state';

/* What tells the store which posts there are in a channel, and what of them the user has read. */

export const findMyChannel = (state: GlobalState, channelId: string): MyChannel | undefined => {
    const channel = getAllChannels(state)[channelId];
    const member = getMyChannelMember(state, channelId);
    return channel && member && {channel, member};
};

type Counts = Partial<UnreadFields>;

const less = (counts: Counts): Counts =>
    Object.fromEntries(Object.entries(counts).map(([field, count]) => [field, -count]));

/** The current team's counts follow from its channels. */
const growTeam = (state: GlobalState, team_id = '', ...growth: Counts[]): Action[] =>
    team_id && team_id !== getCurrentTeamId(state)
        ? growth.map(counts => ({type: 'TEAM_UNREADS_CHANGED', data: {...counts, team_id}}))
        : [];

/** What is written in a muted channel counts only where it mentions the user. */
function growthBy(posts: CountedPost[], isMuted: boolean): Counts {
    const heard = isMuted ? [] : posts;
    const mentions = mentionsIn(posts);
    return {
        msg_count: heard.length,
        msg_count_root: rootsOf(heard).length,
        mention_count: mentions.length,
        mention_count_root: rootsOf(mentions).length,
    };
}

const unreadIn = ({channel, member}: MyChannel): Counts => unreadInChannel(channel, member);

interface NewPost {
    post: PostRecord;
    /** The ids of the mentioned users as a JSON list. */
    mentions?: string;
    /** The channel counts as read right after it. */
    isSeen?: boolean;
}

/** New posts in the counts of their channel. What the server shows to this user alone is not in them. */
export function countRecords(state: GlobalState, channelId: string, news: NewPost[], teamId?: string): Action[] {
    const userId = getCurrentUserId(state);
    const toCounted = ({post, mentions}: NewPost): CountedPost => ({
        id: post.id,
        time: post.create_at,
        isRoot: !post.root_id,
        mentionsUser: Boolean(mentions?.includes(userId)),
    });
    const told = news.filter(({post}) => !isPostEphemeral(post));
    const words = told.filter(({post}) => !shouldIgnorePost(post));
    const unseen = words.filter(({isSeen}) => !isSeen).map(toCounted);
    const added = uncounted(state.entities.channels, channelId, unseen);
    const time = Math.max(...told.map(({post}) => post.create_at));
    return [
        ...(told.length > words.length ? [{type: 'RECEIVED_CHANNEL_ACTIVITY', data: {channelId, time}} as const] : []),
        ...(words.length ? [{type: 'POSTS_COUNTED', data: {channelId, posts: words.map(toCounted)}} as const] : []),
        ...(added.length
            ? growTeam(state, teamId, growthBy(added, isChannelMuted(getMyChannelMember(state, channelId))))
            : []),
    ];
}

/** The user has read the channel, or what was written there until a time of the server's. */
export function readRecords(state: GlobalState, channelId: string, until?: number): Action[] {
    const mine = findMyChannel(state, channelId);
    return mine
        ? [
              {type: 'CHANNEL_READ', data: {channelId, until}},
              ...growTeam(state, mine.channel.team_id, less(unreadIn(mine))),
          ]
        : [];
}

/** The user is in the channel no more, and its team no longer counts what is unread there. */
export function leaveRecords(state: GlobalState, id: string): Action[] {
    const channel = getAllChannels(state)[id];
    const mine = findMyChannel(state, id);
    const user_id = getCurrentUserId(state);
    return channel
        ? [
              ...(mine ? growTeam(state, channel.team_id, less(unreadIn(mine))) : []),
              {type: 'LEAVE_CHANNEL', data: {id, user_id, team_id: channel.team_id, type: channel.type}},
          ]
        : [];
}

/** A channel that is the user's now, with what is unread there. */
export function myChannelRecords(state: GlobalState, mine: MyChannel): Action[] {
    const {channel, member} = mine;
    const known = findMyChannel(state, channel.id);
    return [
        {type: 'RECEIVED_CHANNEL', data: channel},
        {type: 'RECEIVED_MY_CHANNEL_MEMBER', data: member},
        ...growTeam(state, channel.team_id, unreadIn(mine), known ? less(unreadIn(known)) : {}),
    ];
}
