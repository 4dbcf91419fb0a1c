import {isArchivedChannel, isChannelMuted} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import type {UnreadFields} from '@/model/teams/types';
import type {EntitiesState} from '@/store/state';
import {patch} from '@/utils/records';
import {total} from './my_members';

/** What a channel adds to the counts of its team: nothing when it is archived, and its mentions alone when it is muted. */
export function unreadInChannel(channel: ChannelRecord, member: ChannelMemberRecord): Partial<UnreadFields> {
    if (isArchivedChannel(channel)) {
        return {};
    }
    const {mention_count, mention_count_root, msg_count, msg_count_root} = member;
    const isMuted = isChannelMuted(member);
    return {
        mention_count,
        mention_count_root,
        msg_count: isMuted ? 0 : Math.max(channel.total_msg_count - msg_count, 0),
        msg_count_root: isMuted ? 0 : Math.max(channel.total_msg_count_root - msg_count_root, 0),
    };
}

/**
 * The current team's channels are all here, so its counts follow from them. Of other teams, the server tells the counts,
 * and events add to them.
 */
export function countCurrentTeam(before: EntitiesState | undefined, after: EntitiesState): EntitiesState {
    const {channels, myMembers, channelsInTeam} = after.channels;
    const {currentTeamId} = after.teams;
    const ids = channelsInTeam[currentTeamId];
    const isCounted =
        before?.channels.channels === channels &&
        before.channels.myMembers === myMembers &&
        before.teams.myMembers === after.teams.myMembers;
    if (isCounted || !currentTeamId || !ids?.size) {
        return after;
    }
    const unread: Array<Partial<UnreadFields>> = [];
    for (const id of ids) {
        const channel = channels[id];
        const member = myMembers[id];
        if (channel && member) {
            unread.push(unreadInChannel(channel, member));
        }
    }
    const teams = patch(after.teams.myMembers, currentTeamId, total(...unread));
    return teams === after.teams.myMembers ? after : {...after, teams: {...after.teams, myMembers: teams}};
}
