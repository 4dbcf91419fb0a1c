import {foldName} from '@/utils/fold_case';
import type {Chat} from '../../chat';
import type {UserRow} from '../../db';
import {notFound} from '../../errors';
import {getReadableChannel} from '../channels/channel_access';
import {hasPermission} from '../permissions';

/** The conditions that users have to meet. Empty and missing ids don't count. */
export interface UserFilter {
    inTeam?: string;
    notInTeam?: string;
    inChannel?: string;
    notInChannel?: string;
    withoutTeam?: boolean;
    /** Limits the result to members of the groups that are linked to the given team or channel. */
    groupConstrained?: boolean;
    activeOnly?: boolean;
    /** The beginning of a name or email address. */
    term?: string;
}

/** Returns a filter for the users whom the viewer may see. Guests see only members of their own channels. */
export function canSeeUser(chat: Chat, viewer: UserRow): (user: UserRow) => boolean {
    if (hasPermission(chat, viewer, 'view_members')) {
        return () => true;
    }
    const known = new Set([viewer.id]);
    for (const members of chat.db.channelMembers.values()) {
        if (members.has(viewer.id)) {
            for (const id of members.keys()) {
                known.add(id);
            }
        }
    }
    return user => known.has(user.id);
}

export const getVisibleUsers = (chat: Chat, viewer: UserRow): UserRow[] =>
    [...chat.db.users.values()].filter(canSeeUser(chat, viewer));

/** Returns the users with these ids. Throws if one doesn't exist, or if the viewer may not see one. */
export function getUsersForViewer(chat: Chat, viewer: UserRow, ids: readonly string[]): UserRow[] {
    const canSee = canSeeUser(chat, viewer);
    return ids.map(id => {
        const user = chat.db.users.get(id);
        if (!user || !canSee(user)) {
            throw notFound('user');
        }
        return user;
    });
}

function getLinkedGroupMembers({db}: Chat, {notInTeam, inTeam, notInChannel, inChannel}: UserFilter): Set<string> {
    const channel = notInChannel || inChannel;
    const links = channel
        ? db.groupChannels.filter(link => link.channel_id === channel)
        : db.groupTeams.filter(link => link.team_id === (notInTeam || inTeam));
    return new Set(links.flatMap(link => [...(db.groupMembers.get(link.group_id) ?? [])]));
}

const matchesTerm = ({username, first_name, last_name, nickname, email}: UserRow, term: string) =>
    [username, first_name, last_name, nickname, `${first_name} ${last_name}`, email].some(name =>
        foldName(name).startsWith(term),
    );

const hasMembership =
    (memberships: Map<string, Map<string, unknown>>, owner: string | undefined, expected: boolean) =>
    ({id}: UserRow): boolean =>
        !owner || (memberships.get(owner)?.has(id) ?? false) === expected;

/**
 * Returns the visible users who match the filter, sorted by username. Throws if the filter has a channel that the
 * viewer may not read.
 */
export function findUsers(chat: Chat, viewer: UserRow, filter: UserFilter): UserRow[] {
    for (const channelId of [filter.inChannel, filter.notInChannel]) {
        if (channelId) {
            getReadableChannel(chat, viewer, channelId);
        }
    }
    const {teamMembers, channelMembers} = chat.db;
    const groupMembers = filter.groupConstrained ? getLinkedGroupMembers(chat, filter) : undefined;
    const term = foldName(filter.term ?? '')
        .trim()
        .replace(/^@/, '');
    const conditions: Array<(user: UserRow) => boolean> = [
        hasMembership(teamMembers, filter.inTeam, true),
        hasMembership(teamMembers, filter.notInTeam, false),
        hasMembership(channelMembers, filter.inChannel, true),
        hasMembership(channelMembers, filter.notInChannel, false),
        ({id}) => !filter.withoutTeam || ![...teamMembers.values()].some(members => members.has(id)),
        ({id}) => groupMembers?.has(id) ?? true,
        ({delete_at}) => !filter.activeOnly || delete_at === 0,
        user => !term || matchesTerm(user, term),
    ];
    return getVisibleUsers(chat, viewer)
        .filter(user => conditions.every(condition => condition(user)))
        .sort((a, b) => a.username.localeCompare(b.username));
}
