import {isArchivedChannel, isChannelMuted} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import type {UnreadFields} from '@/model/teams/types';
import type {EntitiesState} from '@/store/state';
import {patch} from '@/utils/records';
import {total} from './my_members';

/** Adds what is unread in a channel: nothing when it is archived, and its mentions alone when it is muted. */
function addUnread(sum: UnreadFields, channel: ChannelRecord, member: ChannelMemberRecord): void {
    if (isArchivedChannel(channel)) {
        return;
    }
    sum.mention_count += member.mention_count ?? 0;
    sum.mention_count_root += member.mention_count_root ?? 0;
    if (!isChannelMuted(member)) {
        sum.msg_count += Math.max(channel.total_msg_count - member.msg_count, 0) || 0;
        sum.msg_count_root += Math.max(channel.total_msg_count_root - member.msg_count_root, 0) || 0;
    }
}

/** What a channel adds to the counts of its team. */
export function unreadInChannel(channel: ChannelRecord, member: ChannelMemberRecord): UnreadFields {
    const unread = total();
    addUnread(unread, channel, member);
    return unread;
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
    // With each post this runs over all the channels of a team.
    const unread = total();
    for (const id of ids) {
        const channel = channels[id];
        const member = myMembers[id];
        if (channel && member) {
            addUnread(unread, channel, member);
        }
    }
    const teams = patch(after.teams.myMembers, currentTeamId, unread);
    return teams === after.teams.myMembers ? after : {...after, teams: {...after.teams, myMembers: teams}};
}
