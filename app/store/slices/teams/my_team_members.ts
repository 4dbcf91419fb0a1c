import type {TeamMemberRecord, TeamRecord, UnreadFields} from '@/model/teams/types';
import type {ById} from '@/utils/records';
import {byId, drop, merge, patch, put, putAll} from '@/utils/records';
import {slice} from '../../slice';

type Members = ById<TeamMemberRecord>;
type Counts = Partial<UnreadFields>;

const isActive = (member: TeamMemberRecord) => !member.delete_at;
const teamOf = (member: TeamMemberRecord) => member.team_id;

/** Adds up unread counts. Negative sums become 0. */
export function sumUnreadCounts(...counts: Array<Counts | undefined>): UnreadFields {
    const sum: UnreadFields = {msg_count: 0, msg_count_root: 0, mention_count: 0, mention_count_root: 0};
    for (const count of counts) {
        if (count) {
            sum.msg_count += count.msg_count ?? 0;
            sum.msg_count_root += count.msg_count_root ?? 0;
            sum.mention_count += count.mention_count ?? 0;
            sum.mention_count_root += count.mention_count_root ?? 0;
        }
    }
    return {
        msg_count: Math.max(sum.msg_count, 0),
        msg_count_root: Math.max(sum.msg_count_root, 0),
        mention_count: Math.max(sum.mention_count, 0),
        mention_count_root: Math.max(sum.mention_count_root, 0),
    };
}

const addUnreads = (members: Members, teamId: string, change: Counts): Members =>
    patch(members, teamId, sumUnreadCounts(members[teamId], change));

/** Keeps the stored unread counts, as most responses carry none. */
const withCounts = (members: Members, member: TeamMemberRecord): TeamMemberRecord => ({
    ...members[member.team_id],
    ...sumUnreadCounts(members[member.team_id]),
    ...member,
});

const dropDeleted = (members: Members, teams: TeamRecord[]): Members =>
    drop(members, ...teams.filter(team => team.delete_at > 0).map(byId));

/** The signed-in user's memberships with their unread counts. */
export const myTeamMembers = slice<Members>(
    {},
    {
        RECEIVED_MY_TEAM_MEMBER: (members, {data}) =>
            data.delete_at === 0 ? putAll(members, [withCounts(members, data)], teamOf) : members,
        RECEIVED_MY_TEAM_MEMBERS: (members, {data}) => {
            const current = data.filter(isActive).map(member => withCounts(members, member));
            const left = Object.keys(members).filter(id => !current.some(member => member.team_id === id));
            return putAll(drop(members, ...left), current, teamOf);
        },
        LOGIN: (members, {data: {teamMembers = [], teamUnreads = []}}) =>
            putAll(
                members,
                teamMembers.filter(isActive).map((member): TeamMemberRecord => {
                    const unread = teamUnreads.find(({team_id}) => team_id === member.team_id);
                    return {...member, ...sumUnreadCounts(unread ?? member)};
                }),
                teamOf,
            ),
        RECEIVED_TEAMS: (members, {data}) => dropDeleted(members, Object.values(data)),
        RECEIVED_TEAMS_LIST: (members, {data}) => dropDeleted(members, data),
        RECEIVED_MY_TEAM_UNREADS: (members, {data}) =>
            data.reduce((next, unread) => {
                const {team_id} = unread;
                // The counts may arrive before the membership itself.
                const member = next[team_id] ?? {team_id, user_id: '', roles: ''};
                return put(next, team_id, merge(member, sumUnreadCounts(unread)));
            }, members),
        TEAM_UNREADS_CHANGED: (members, {data: {team_id, ...change}}) => addUnreads(members, team_id, change),
        POST_UNREAD_SUCCESS: (members, {data}) =>
            addUnreads(members, data.teamId, {
                msg_count: data.deltaMsgs,
                msg_count_root: data.deltaMsgsRoot,
                mention_count: data.deltaMentions,
                mention_count_root: data.deltaMentionsRoot,
            }),
        LEAVE_TEAM: (members, {data}) => (data ? drop(members, data.id) : members),
        RECEIVED_TEAM_DELETED: (members, {data}) => drop(members, data.id),
    },
);
