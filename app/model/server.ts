/** The server's settings by name. Flags are "true" or "false"; the names of feature flags begin with "FeatureFlag". */
export type ClientConfig = Record<string, string | undefined>;

export interface DataRetentionPolicies {
    /** Messages before `message_retention_cutoff`, a time, are deleted. */
    global?: {message_deletion_enabled: boolean; message_retention_cutoff: number};
    /** `post_duration` counts days. */
    teams?: Array<{team_id: string; post_duration: number}>;
    channels?: Array<{channel_id: string; post_duration: number}>;
}

/** Another server, with which this one shares channels. */
export interface RemoteClusterRecord {
    remote_id: string;
    display_name: string;
    create_at?: number;
}
