export interface TeamRecord {
    id: string;
    /** The team's name in URLs. */
    name: string;
    display_name: string;
    description?: string;
    /** "O" for open, "I" for invite-only. */
    type: string;
    allow_open_invite: boolean;
    create_at?: number;
    update_at?: number;
    delete_at: number;
    last_team_icon_update?: number;
    /** Whether only members of the linked groups can join. */
    group_constrained?: boolean | null;
    scheme_id?: string | null;
}

/** The numbers of unread posts and mentions. Those with `_root` leave out replies. */
export interface UnreadFields {
    msg_count: number;
    mention_count: number;
    msg_count_root: number;
    mention_count_root: number;
}

/** Only the signed-in user's own memberships carry the unread counts. */
export interface TeamMemberRecord extends Partial<UnreadFields> {
    team_id: string;
    user_id: string;
    roles: string;
    delete_at?: number;
    /** Whether the permission scheme gives the member the rights of users, or of team administrators. */
    scheme_user?: boolean;
    scheme_admin?: boolean;
}

export interface TeamUnreadRecord extends UnreadFields {
    team_id: string;
}

export interface TeamStatsRecord {
    team_id: string;
    total_member_count: number;
    active_member_count: number;
}
