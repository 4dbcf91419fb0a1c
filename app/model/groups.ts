import type {UserRecord} from '@/model/users/types';

export interface GroupRecord {
    id: string;
    /** The word that mentions the group, without "@". */
    name: string;
    display_name: string;
    member_count?: number;
    /** Whether the group can be mentioned. */
    allow_reference?: boolean;
    /** 0 for an active group. A group without it counts as deleted. */
    delete_at?: number;
    update_at?: number;
}

export interface GroupTeamLink {
    group_id: string;
    team_id: string;
    /** Whether new members of the group are added to the team or channel. */
    auto_add?: boolean;
}

export interface GroupChannelLink extends GroupTeamLink {
    channel_id: string;
}

/** The teams and channels to which a group is linked. */
export interface GroupSyncables {
    teams?: GroupTeamLink[];
    channels?: GroupChannelLink[];
}

export interface GroupMembersEntry {
    members: UserRecord[];
    /** `members` may hold only a page of them. */
    totalMemberCount: number;
}
