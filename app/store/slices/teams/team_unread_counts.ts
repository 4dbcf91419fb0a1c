import {isArchivedChannel, isChannelMuted} from '@/model/channels/channels';
import type {ChannelMemberRecord, ChannelRecord} from '@/model/channels/types';
import type {UnreadFields} from '@/model/teams/types';
import type {ChannelsState, EntitiesState} from '@/store/state';
import {patch} from '@/utils/records';
import {sumUnreadCounts} from './my_team_members';

/** Adds a channel's unread counts to `sum`. Archived channels count nothing, muted ones only their mentions. */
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

/**
 * Returns the unread counts of a team, summed over its stored channels. Only those of the current team are complete.
 */
export function countUnreadInTeam({channels, myMembers, channelsInTeam}: ChannelsState, teamId: string): UnreadFields {
    const unread = sumUnreadCounts();
    for (const id of channelsInTeam[teamId] ?? []) {
        const channel = channels[id];
        const member = myMembers[id];
        if (channel && member) {
            addUnread(unread, channel, member);
        }
    }
    return unread;
}

/**
 * Stores the unread counts of the previous team if the user has switched to another one between the two states. The
 * current team's counts are computed from its channels; those of all other teams come from the server and from events.
 */
export function saveTeamUnreads(before: EntitiesState | undefined, after: EntitiesState): EntitiesState {
    const teamId = before?.teams.currentTeamId;
    if (!teamId || teamId === after.teams.currentTeamId || !after.channels.channelsInTeam[teamId]?.size) {
        return after;
    }
    const myMembers = patch(after.teams.myMembers, teamId, countUnreadInTeam(after.channels, teamId));
    return myMembers === after.teams.myMembers ? after : {...after, teams: {...after.teams, myMembers}};
}
