import {isChannelMuted} from '@/model/channels/channels';
import {isPostEphemeral, shouldIgnorePost} from '@/model/posts/posts';
import type {PostRecord} from '@/model/posts/types';
import type {UnreadFields} from '@/model/teams/types';
import type {Action} from '@/store/actions';
import type {MyChannel} from '@/store/selectors/channels/channel_lists';
import {getAllChannels, getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {isCounted} from '@/store/slices/channels/tallies';
import {unreadInChannel} from '@/store/slices/teams/current_team_unreads';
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
const growTeam = (state: GlobalState, team_id: string, ...growth: Counts[]): Action[] =>
    team_id && team_id !== getCurrentTeamId(state)
        ? growth.map(counts => ({type: 'TEAM_UNREADS_GREW', data: {...counts, team_id}}))
        : [];

const unreadIn = ({channel, member}: MyChannel): Counts => unreadInChannel(channel, member);

interface NewPost {
    teamId?: string;
    /** The ids of the mentioned users as a JSON list. */
    mentions?: string;
    /** The channel counts as read right after it. */
    isSeen?: boolean;
}

/** A new post in its channel's counts. What the server shows to this user alone is not in them. */
export function countRecords(state: GlobalState, post: PostRecord, {teamId = '', mentions, isSeen}: NewPost): Action[] {
    const {id, channel_id: channelId, create_at: time} = post;
    if (isPostEphemeral(post)) {
        return [];
    }
    if (shouldIgnorePost(post)) {
        return [{type: 'RECEIVED_CHANNEL_ACTIVITY', data: {channelId, time}}];
    }
    const mentionsUser = Boolean(mentions?.includes(getCurrentUserId(state)));
    const data = {id, channelId, time, isRoot: !post.root_id, mentionsUser};
    const message = Number(!isChannelMuted(getMyChannelMember(state, channelId)));
    const root = Number(data.isRoot);
    const mention = Number(mentionsUser);
    const growth = {
        msg_count: message,
        msg_count_root: message * root,
        mention_count: mention,
        mention_count_root: mention * root,
    };
    const isNews = !isSeen && !isCounted(state.entities.channels, data);
    return [{type: 'POST_COUNTED', data}, ...(isNews ? growTeam(state, teamId, growth) : [])];
}

/** The user has read the channel, or what was written there until a time of the server's. */
export function readRecords(state: GlobalState, channelId: string, until?: number): Action[] {
    const mine = findMyChannel(state, channelId);
    return mine
        ? [
              {type: 'CHANNEL_READ', data: {channelId, viewedAt: Date.now(), until}},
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
