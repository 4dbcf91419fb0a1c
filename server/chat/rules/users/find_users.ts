import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {readableChannel} from '../channels/channel_access';
import {can} from './permissions';

/** Which users are asked for; ids that are left out or empty ask for nothing. */
export interface UserFilter {
    inTeam?: string;
    notInTeam?: string;
    inChannel?: string;
    notInChannel?: string;
    withoutTeam?: boolean;
    /** Only who belongs to a group that the team or channel of the question is linked with. */
    groupConstrained?: boolean;
    activeOnly?: boolean;
    term?: string;
}

/** Guests know only the people they share a channel with. */
export function usersVisibleTo(chat: Chat, viewer: UserRow): UserRow[] {
    const users = [...chat.db.users.values()];
    if (can(chat, viewer, 'view_members')) {
        return users;
    }
    const known = new Set([viewer.id]);
    for (const members of chat.db.channelMembers.values()) {
        if (members.has(viewer.id)) {
            for (const id of members.keys()) {
                known.add(id);
            }
        }
    }
    return users.filter(user => known.has(user.id));
}

function linkedGroupMembers({db}: Chat, {notInTeam, inTeam, notInChannel, inChannel}: UserFilter): Set<string> {
    const channel = notInChannel || inChannel;
    const links = channel
        ? db.groupChannels.filter(link => link.channel_id === channel)
        : db.groupTeams.filter(link => link.team_id === (notInTeam || inTeam));
    return new Set(links.flatMap(link => [...(db.groupMembers.get(link.group_id) ?? [])]));
}

const matches = ({username, first_name, last_name, nickname, email}: UserRow, term: string) =>
    [username, first_name, last_name, nickname, `${first_name} ${last_name}`, email].some(name =>
        name.toLowerCase().startsWith(term),
    );

const isIn =
    (memberships: Map<string, Map<string, unknown>>, owner: string | undefined, wanted: boolean) =>
    ({id}: UserRow): boolean =>
        !owner || (memberships.get(owner)?.has(id) ?? false) === wanted;

/** The users that the viewer may see and that match the filter, by username. Only readers of a channel learn its members. */
export function findUsers(chat: Chat, viewer: UserRow, filter: UserFilter): UserRow[] {
    for (const channelId of [filter.inChannel, filter.notInChannel]) {
        if (channelId) {
            readableChannel(chat, viewer, channelId);
        }
    }
    const {teamMembers, channelMembers} = chat.db;
    const groupMembers = filter.groupConstrained ? linkedGroupMembers(chat, filter) : undefined;
    const term = filter.term?.trim().toLowerCase().replace(/^@/, '');
    const conditions: Array<(user: UserRow) => boolean> = [
        isIn(teamMembers, filter.inTeam, true),
        isIn(teamMembers, filter.notInTeam, false),
        isIn(channelMembers, filter.inChannel, true),
        isIn(channelMembers, filter.notInChannel, false),
        ({id}) => !filter.withoutTeam || ![...teamMembers.values()].some(members => members.has(id)),
        ({id}) => groupMembers?.has(id) ?? true,
        ({delete_at}) => !filter.activeOnly || delete_at === 0,
        user => !term || matches(user, term),
    ];
    return usersVisibleTo(chat, viewer)
        .filter(user => conditions.every(condition => condition(user)))
        .sort((a, b) => a.username.localeCompare(b.username));
}
