import type {ChannelRecord} from '@/model/channels/types';
import {General} from '@/model/general';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {isGuest} from '../permissions';
import {joinChannel, leaveChannel} from './channel_members';
import {createChannel} from './channels';

/** The channels that every team has. */
const DEFAULT_CHANNELS: ReadonlyMap<string, string> = new Map([
    [General.DEFAULT_CHANNEL, 'Town Square'],
    ['off-topic', 'Off-Topic'],
]);

/** Whether this is one of the channels that every team has. */
export const isInEveryTeam = ({name}: ChannelRecord): boolean => DEFAULT_CHANNELS.has(name);

const getTeamChannels = ({db}: Chat, teamId: string): ChannelRecord[] =>
    [...db.channels.values()].filter(channel => channel.team_id === teamId);

/** Creates the channels that every team has. The user becomes their administrator. */
export function createDefaultChannels(chat: Chat, user: UserRow, teamId: string): void {
    for (const [name, display_name] of DEFAULT_CHANNELS) {
        createChannel(chat, user, {team_id: teamId, type: General.OPEN_CHANNEL, name, display_name});
    }
}

/** Adds a new team member to the default channels. Guests have to be added to each channel. */
export function joinDefaultChannels(chat: Chat, user: UserRow, teamId: string): void {
    for (const channel of isGuest(user) ? [] : getTeamChannels(chat, teamId).filter(isInEveryTeam)) {
        joinChannel(chat, user, channel);
    }
}

/** Removes a user from all channels of a team. */
export function leaveTeamChannels(chat: Chat, user: UserRow, teamId: string): void {
    for (const channel of getTeamChannels(chat, teamId)) {
        if (chat.db.channelMembers.get(channel.id)?.has(user.id)) {
            leaveChannel(chat, user, channel);
        }
    }
}
