export interface GroupRecord {
    id: string;
    /** The word that mentions the group, without "@". */
    name: string;
    display_name: string;
    member_count?: number;
    allow_reference?: boolean;
    /** 0 for a live group; a group without it does not count as live. */
    delete_at?: number;
    update_at?: number;
}

export interface GroupTeamLink {
    group_id: string;
    team_id: string;
    auto_add?: boolean;
}

export interface GroupChannelLink extends GroupTeamLink {
    channel_id: string;
}
