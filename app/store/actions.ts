import type {AppBindingRecord, AppFormRecord} from '@/model/apps/types';
import type {VoiceCall} from '@/model/calls';
import type {
    ChannelCategoryRecord,
    ChannelMemberRecord,
    ChannelNotifyProps,
    ChannelRecord,
    ChannelStatsRecord,
    GroupMemberCountRecord,
} from '@/model/channels/types';
import type {Dimension, Orientation} from '@/model/device';
import type {DraftFile} from '@/model/drafts';
import type {CustomEmojiRecord} from '@/model/emojis/types';
import type {FileInfoRecord} from '@/model/files/types';
import type {GifRecord, GifTag} from '@/model/gifs';
import type {GroupChannelLink, GroupRecord, GroupTeamLink} from '@/model/groups';
import type {
    CommandRecord,
    CommandSuggestion,
    InteractiveDialogRecord,
    MenuActionRequest,
    MenuChoices,
} from '@/model/integrations';
import type {
    LinkMetadata,
    MessageType,
    PostListResponse,
    PostRecord,
    PostSearchResponse,
    ReactionRecord,
} from '@/model/posts/types';
import type {ErrorEntry} from '@/model/requests';
import type {RoleRecord} from '@/model/roles/roles';
import type {SearchParams} from '@/model/search';
import type {ClientConfig, DataRetentionPolicies, RemoteClusterRecord} from '@/model/server';
import type {PreferenceRecord} from '@/model/settings/preferences';
import type {TeamMemberRecord, TeamRecord, TeamStatsRecord, TeamUnreadRecord} from '@/model/teams/types';
import type {UserThreadList, UserThreadRecord} from '@/model/threads';
import type {
    BotRecord,
    SessionRecord,
    TermsOfServiceStatus,
    UserAccessTokenRecord,
    UserRecord,
    UserStatusRecord,
} from '@/model/users/types';
import type {PersistedTree} from './persistence/document';
import type {GlobalState} from './state';

/*
 * Every action there is, by table: its type and what it carries. `dispatch` and the reducers are checked against it.
 * An action type is the string itself, so that a name that two tables share is one action.
 */

/** A step of a request that carries nothing beside its type, or the failure's error. */
type Step = {data?: null};
type Failure = {error: unknown};

type Profiles = Record<string, UserRecord>;
type UserIn = {data: {id: string; user_id: string}};
type UsersIn = {id: string; data?: UserRecord[]};
type ProfilesIn = {id: string; data: Profiles};

export interface AppsTypes {
    RECEIVED_APP_BINDINGS: {data?: AppBindingRecord[] | null};
    RECEIVED_THREAD_APP_BINDINGS: {data: {bindings?: AppBindingRecord[] | null; channelID?: string}};
    CLEAR_APP_BINDINGS: Step;
    CLEAR_THREAD_APP_BINDINGS: Step;
    RECEIVED_APP_COMMAND_FORM: {data: {form: AppFormRecord; location: string}};
    RECEIVED_APP_RHS_COMMAND_FORM: {data: {form: AppFormRecord; location: string}};
}

export interface BotTypes {
    RECEIVED_BOT_ACCOUNTS: {data: BotRecord[]};
    RECEIVED_BOT_ACCOUNT: {data: BotRecord};
}

type CallUser = {data: {channelId: string; userId: string}};

export interface CallsTypes {
    RECEIVED_CALLS: {data: {calls: Record<string, VoiceCall>; enabled: Record<string, boolean>}};
    RECEIVED_CALL_STARTED: {data: VoiceCall};
    RECEIVED_CALL_FINISHED: {data: {channelId: string}};
    RECEIVED_CHANNEL_CALL_ENABLED: {data: string};
    RECEIVED_CHANNEL_CALL_DISABLED: {data: string};
    RECEIVED_CHANNEL_CALL_SCREEN_ON: CallUser;
    RECEIVED_CHANNEL_CALL_SCREEN_OFF: {data: {channelId: string}};
    RECEIVED_JOINED_CALL: {data: {channelId: string; userId: string; profile?: UserRecord}};
    RECEIVED_LEFT_CALL: CallUser;
    RECEIVED_MYSELF_JOINED_CALL: {data: string};
    RECEIVED_MYSELF_LEFT_CALL: Step;
    RECEIVED_MUTE_USER_CALL: CallUser;
    RECEIVED_UNMUTE_USER_CALL: CallUser;
    SET_SCREENSHARE_URL: {data: string};
}

export interface ChannelCategoryTypes {
    RECEIVED_CATEGORY: {data: ChannelCategoryRecord};
    RECEIVED_CATEGORIES: {data: ChannelCategoryRecord[]};
    RECEIVED_CATEGORY_ORDER: {data: {teamId: string; order: string[]}};
    CATEGORY_DELETED: {data: string};
}

/** What became of a channel: archived, restored or left. */
export interface ChannelRemoval {
    id: string;
    team_id?: string;
    user_id?: string;
    type?: string;
    deleteAt?: number;
    /** Archived channels stay readable, with their posts. */
    viewArchivedChannels?: boolean;
}

/** Amounts by which a channel's and its team's counters move; root amounts count posts that are no replies. */
export interface UnreadChange {
    teamId: string;
    channelId: string;
    amount: number;
    amountRoot: number;
    /** The channel is muted: plain posts do not make it unread. */
    onlyMentions?: boolean;
}

export interface PostUnreadData {
    teamId: string;
    channelId: string;
    msgCount: number;
    mentionCount: number;
    msgCountRoot: number;
    mentionCountRoot: number;
    lastViewedAt: number;
    /** How the team's counters change. */
    deltaMsgs: number;
    deltaMsgsRoot: number;
    deltaMentions: number;
    deltaMentionsRoot: number;
}

export interface ChannelTypes {
    CHANNELS_REQUEST: Step;
    CHANNELS_SUCCESS: Step;
    CHANNELS_FAILURE: Failure;
    CREATE_CHANNEL_REQUEST: Step;
    CREATE_CHANNEL_SUCCESS: Step;
    CREATE_CHANNEL_FAILURE: Failure;
    UPDATE_CHANNEL_REQUEST: Step;
    UPDATE_CHANNEL_SUCCESS: Step;
    UPDATE_CHANNEL_FAILURE: Failure;
    DELETE_CHANNEL_SUCCESS: {data: ChannelRemoval};
    UNARCHIVED_CHANNEL_SUCCESS: {data: ChannelRemoval};
    GET_CHANNELS_REQUEST: Step;
    GET_CHANNELS_SUCCESS: Step;
    GET_CHANNELS_FAILURE: Failure;
    GET_ALL_CHANNELS_REQUEST: Step;
    GET_ALL_CHANNELS_SUCCESS: Step;
    GET_ALL_CHANNELS_FAILURE: Failure;
    ADD_CHANNEL_MEMBER_SUCCESS: {id: string};
    REMOVE_CHANNEL_MEMBER_SUCCESS: {id: string};
    SELECT_CHANNEL: {
        data: string;
        extra?: {channel?: ChannelRecord; member?: ChannelMemberRecord; teamId?: string};
    };
    LEAVE_CHANNEL: {data: ChannelRemoval};
    REMOVE_MEMBER_FROM_CHANNEL: UserIn;
    RECEIVED_CHANNEL: {data: ChannelRecord};
    RECEIVED_CHANNELS: {data: ChannelRecord[]; teamId?: string; currentChannelId?: string};
    RECEIVED_ALL_CHANNELS: {data: ChannelRecord[]};
    RECEIVED_MY_CHANNEL_MEMBERS: {
        data: ChannelMemberRecord[];
        /** Channels whose stored membership goes first. */
        remove?: string[];
        currentUserId?: string;
        currentChannelId?: string;
    };
    RECEIVED_MY_CHANNEL_MEMBER: {data: ChannelMemberRecord};
    RECEIVED_CHANNEL_MEMBERS: {data: ChannelMemberRecord[]; remove?: string[]; currentUserId?: string};
    RECEIVED_CHANNEL_MEMBER: {data: ChannelMemberRecord};
    RECEIVED_CHANNEL_STATS: {data: ChannelStatsRecord};
    /** Something was written in the channel at that time of the server's. */
    RECEIVED_CHANNEL_ACTIVITY: {data: {channelId: string; time: number}};
    RECEIVED_CHANNEL_PROPS: {data: {channel_id: string; notifyProps: ChannelNotifyProps}};
    RECEIVED_CHANNEL_DELETED: {data: ChannelRemoval};
    RECEIVED_CHANNEL_UNARCHIVED: {data: ChannelRemoval};
    RECEIVED_LAST_VIEWED_AT: {data: {channel_id: string; last_viewed_at: number}};
    UPDATE_CHANNEL_HEADER: {data: {channelId: string; header: string}};
    UPDATE_CHANNEL_PURPOSE: {data: {channelId: string; purpose: string}};
    CHANNEL_MEMBER_ADDED: {data: {channel_id: string; user_id: string}};
    CHANNEL_MEMBER_REMOVED: {data: {channel_id: string; user_id: string}};
    SET_CHANNEL_MUTED: {data: {channelId: string; muted: boolean}};
    INCREMENT_TOTAL_MSG_COUNT: {data: {channelId: string; amount: number; amountRoot: number}};
    INCREMENT_UNREAD_MSG_COUNT: {data: UnreadChange};
    DECREMENT_UNREAD_MSG_COUNT: {data: UnreadChange};
    SET_UNREAD_MSG_COUNT: {data?: {channelId: string; count: number}};
    INCREMENT_UNREAD_MENTION_COUNT: {data: UnreadChange};
    DECREMENT_UNREAD_MENTION_COUNT: {data: UnreadChange};
    RECEIVED_CHANNEL_MEMBER_COUNTS_BY_GROUP: {data: {channelId: string; memberCounts: GroupMemberCountRecord[]}};
    RECEIVED_TOTAL_CHANNEL_COUNT: {data: number};
    POST_UNREAD_SUCCESS: {data: PostUnreadData};
    ADD_MANUALLY_UNREAD: {data: {channelId: string}};
    REMOVE_MANUALLY_UNREAD: {data: {channelId: string}};
    RECEIVED_MY_CHANNELS_WITH_MEMBERS: {
        data: {
            channels: ChannelRecord[];
            channelMembers: ChannelMemberRecord[];
            teamId?: string;
            /** The answer is complete: of `teamChannels`, memberships that it lacks are gone. */
            sync?: boolean;
            teamChannels?: string[];
        };
    };
    INCREMENT_PINNED_POST_COUNT: {id: string};
    DECREMENT_PINNED_POST_COUNT: {id: string};
}

export interface EmojiTypes {
    CLEAR_CUSTOM_EMOJIS: Step;
    RECEIVED_CUSTOM_EMOJI: {data: CustomEmojiRecord};
    RECEIVED_CUSTOM_EMOJIS: {data?: CustomEmojiRecord[]};
    DELETED_CUSTOM_EMOJI: {data: {id: string}};
    CUSTOM_EMOJI_DOES_NOT_EXIST: {data: string};
}

export interface ErrorTypes {
    DISMISS_ERROR: {index: number};
    LOG_ERROR: {displayable: boolean; error: unknown};
    CLEAR_ERRORS: Step;
    RESTORE_ERRORS: {data: ErrorEntry[]};
}

/** A draft's key: the channel, and the thread's root post when the draft is a reply. */
export type DraftKey = {channelId?: string; rootId?: string};

export interface FileTypes {
    UPLOAD_FILES_REQUEST: Step;
    UPLOAD_FILES_SUCCESS: Step;
    UPLOAD_FILES_FAILURE: DraftKey & {clientIds?: string[]; error?: unknown};
    UPLOAD_FILES_CANCEL: Step;
    RECEIVED_FILES_FOR_POST: {data: FileInfoRecord[]; postId: string};
    RECEIVED_UPLOAD_FILES: DraftKey & {data: Array<FileInfoRecord & {clientId: string}>};
    RECEIVED_FILE_PUBLIC_LINK: {data: {link: string}};
}

export interface GeneralTypes {
    RECEIVED_APP_STATE: {data: boolean};
    RECEIVED_APP_CREDENTIALS: {data: {url?: string}};
    RECEIVED_APP_DEVICE_TOKEN: {data: string};
    PING_RESET: Step;
    RECEIVED_SERVER_VERSION: {data: string};
    CLIENT_CONFIG_RECEIVED: {data: ClientConfig};
    CLIENT_CONFIG_RESET: Step;
    RECEIVED_DATA_RETENTION_POLICY: {data?: DataRetentionPolicies; error?: unknown};
    LOG_CLIENT_ERROR_REQUEST: Step;
    LOG_CLIENT_ERROR_SUCCESS: Step;
    LOG_CLIENT_ERROR_FAILURE: Failure;
    SUPPORTED_TIMEZONES_REQUEST: Step;
    SUPPORTED_TIMEZONES_SUCCESS: Step;
    SUPPORTED_TIMEZONES_FAILURE: Failure;
    SUPPORTED_TIMEZONES_RECEIVED: {data: string[]};
    WEBSOCKET_REQUEST: Step;
    WEBSOCKET_SUCCESS: {timestamp: number};
    WEBSOCKET_FAILURE: {timestamp: number; error: unknown};
    WEBSOCKET_CLOSED: {timestamp: number};
    REDIRECT_LOCATION_SUCCESS: {data: {url: string; location: string}};
    REDIRECT_LOCATION_FAILURE: {data: {url: string}; error?: unknown};
}

export interface GifTypes {
    SAVE_APP_PROPS: {props: Record<string, unknown>};
    SEARCH_FAILURE: {searchText: string};
    SELECT_SEARCH_TEXT: {searchText: string};
    INVALIDATE_SEARCH_TEXT: {searchText: string};
    REQUEST_SEARCH: {searchText: string};
    RECEIVE_SEARCH: {
        searchText: string;
        gfycats: GifRecord[];
        count: number;
        found: number;
        start: number;
        currentPage: number;
        cursor?: string;
    };
    RECEIVE_SEARCH_END: {searchText: string};
    RECEIVE_CATEGORY_SEARCH: {searchText: string; gfycats: GifRecord[]; cursor?: string};
    CLEAR_SEARCH_RESULTS: Step;
    SAVE_SEARCH_SCROLL_POSITION: {scrollPosition: number};
    SAVE_SEARCH_PRIOR_LOCATION: {priorLocation: unknown};
    UPDATE_SEARCH_TEXT: {searchText: string};
    SAVE_SEARCH_BAR_TEXT: {searchBarText: string};
    REQUEST_CATEGORIES_LIST: Step;
    CATEGORIES_LIST_RECEIVED: {cursor?: string; tags: GifTag[]};
    CATEGORIES_LIST_FAILURE: Step;
    CACHE_GIFS: {gifs: GifRecord[]};
    CACHE_REQUEST: {payload: Record<string, unknown>};
}

type TeamGroups = {data: {teamID: string; groups: GroupRecord[]; totalGroupCount?: number}};
type ChannelGroups = {data: {channelID: string; groups: GroupRecord[]; totalGroupCount?: number}};

export interface GroupTypes {
    LINKED_GROUP_TEAM: {data: GroupTeamLink};
    LINKED_GROUP_CHANNEL: {data: GroupChannelLink};
    UNLINKED_GROUP_TEAM: {data: {group_id: string; syncable_id: string}};
    UNLINKED_GROUP_CHANNEL: {data: {group_id: string; syncable_id: string}};
    RECEIVED_GROUP_TEAMS: {group_id: string; data: GroupTeamLink[]};
    RECEIVED_GROUP_CHANNELS: {group_id: string; data: GroupChannelLink[]};
    RECEIVED_MY_GROUPS: {data: GroupRecord[]};
    RECEIVED_GROUP_MEMBERS: {group_id: string; data: {members: UserRecord[]; total_member_count: number}};
    RECEIVED_ALL_GROUPS_ASSOCIATED_TO_CHANNELS_IN_TEAM: {
        data: {groupsByChannelId: Record<string, GroupRecord[] | null | undefined>};
    };
    RECEIVED_GROUP: {data: GroupRecord};
    RECEIVED_GROUPS: {data: GroupRecord[]};
    RECEIVED_GROUPS_ASSOCIATED_TO_TEAM: TeamGroups;
    RECEIVED_GROUPS_ASSOCIATED_TO_CHANNEL: ChannelGroups;
    RECEIVED_ALL_GROUPS_ASSOCIATED_TO_TEAM: TeamGroups;
    RECEIVED_ALL_GROUPS_ASSOCIATED_TO_CHANNEL: ChannelGroups;
    RECEIVED_GROUPS_NOT_ASSOCIATED_TO_TEAM: TeamGroups;
    RECEIVED_GROUPS_NOT_ASSOCIATED_TO_CHANNEL: ChannelGroups;
    PATCHED_GROUP_TEAM: {data: GroupTeamLink};
    PATCHED_GROUP_CHANNEL: {data: GroupChannelLink};
}

export interface IntegrationTypes {
    RECEIVED_COMMAND: {data: CommandRecord};
    RECEIVED_COMMANDS: {data: CommandRecord[]};
    RECEIVED_COMMAND_SUGGESTIONS: {data: CommandSuggestion[]};
    RECEIVED_COMMAND_SUGGESTIONS_FAILURE: {error?: unknown};
    RECEIVED_COMMAND_TOKEN: {data: {id: string; token: string}};
    DELETED_COMMAND: {data: {id: string}};
    RECEIVED_DIALOG_TRIGGER_ID: {data: string};
    RECEIVED_DIALOG: {data: InteractiveDialogRecord};
}

export interface PostTypes {
    CREATE_POST_REQUEST: Step;
    CREATE_POST_SUCCESS: Step;
    CREATE_POST_FAILURE: Failure;
    CREATE_POST_RESET_REQUEST: Step;
    EDIT_POST_REQUEST: Step;
    EDIT_POST_SUCCESS: Step;
    EDIT_POST_FAILURE: Failure;
    GET_POST_THREAD_REQUEST: Step;
    GET_POST_THREAD_SUCCESS: Step;
    GET_POST_THREAD_FAILURE: Failure;
    GET_POSTS_SUCCESS: Step;
    GET_POSTS_FAILURE: Failure;
    GET_POSTS_SINCE_SUCCESS: Step;
    RECEIVED_POST: {data: PostRecord};
    RECEIVED_NEW_POST: {data: PostRecord; features?: {collapsedThreadsEnabled?: boolean}};
    RECEIVED_POSTS: {data: {posts?: Record<string, PostRecord> | PostRecord[]}};
    RECEIVED_POSTS_AFTER: {channelId: string; data: PostListResponse; afterPostId: string; recent?: boolean};
    RECEIVED_POSTS_BEFORE: {channelId: string; data: PostListResponse; beforePostId: string; oldest?: boolean};
    RECEIVED_POSTS_IN_CHANNEL: {channelId: string; data: PostListResponse; recent?: boolean; oldest?: boolean};
    RECEIVED_POSTS_IN_THREAD: {rootId: string; data: Pick<PostListResponse, 'posts'>};
    RECEIVED_POSTS_SINCE: {channelId: string; data: PostListResponse};
    POST_DELETED: {data: PostRecord};
    POST_REMOVED: {data: PostRecord};
    RECEIVED_FOCUSED_POST: {data: string; channelId?: string};
    RECEIVED_POST_SELECTED: {data: string};
    RECEIVED_REACTION: {data: ReactionRecord};
    RECEIVED_REACTIONS: {data: ReactionRecord[]; postId: string};
    REACTION_DELETED: {data: ReactionRecord};
    RECEIVED_OPEN_GRAPH_METADATA: {data: LinkMetadata; url: string};
    ADD_MESSAGE_INTO_HISTORY: {data: string};
    RESET_HISTORY_INDEX: {data: MessageType};
    MOVE_HISTORY_INDEX_BACK: {data: MessageType};
    MOVE_HISTORY_INDEX_FORWARD: {data: MessageType};
}

export interface PreferenceTypes {
    RECEIVED_PREFERENCES: {data?: PreferenceRecord[]};
    RECEIVED_ALL_PREFERENCES: {data?: PreferenceRecord[]};
    DELETED_PREFERENCES: {data: PreferenceRecord[]};
}

export interface RemoteClusterTypes {
    REMOTE_CLUSTER_INFO_RECEIVED: {data: RemoteClusterRecord};
}

export interface RoleTypes {
    ROLES_BY_NAMES_REQUEST: Step;
    ROLES_BY_NAMES_SUCCESS: Step;
    ROLES_BY_NAMES_FAILURE: Failure;
    RECEIVED_ROLES: {data?: RoleRecord[]};
    RECEIVED_ROLE: {data?: RoleRecord};
    ROLE_DELETED: {data?: RoleRecord};
    SET_PENDING_ROLES: {data: Set<string>};
}

export interface SearchTypes {
    SEARCH_POSTS_REQUEST: {isGettingMore: boolean};
    SEARCH_POSTS_SUCCESS: Step;
    SEARCH_FLAGGED_POSTS_REQUEST: Step;
    SEARCH_FLAGGED_POSTS_SUCCESS: Step;
    SEARCH_FLAGGED_POSTS_FAILURE: Failure;
    SEARCH_PINNED_POSTS_REQUEST: Step;
    SEARCH_PINNED_POSTS_SUCCESS: Step;
    SEARCH_PINNED_POSTS_FAILURE: Failure;
    REMOVE_SEARCH_PINNED_POSTS: {data: {channelId: string}};
    RECEIVED_SEARCH_POSTS: {data: PostSearchResponse; isGettingMore?: boolean};
    RECEIVED_SEARCH_FLAGGED_POSTS: {data: PostListResponse};
    RECEIVED_SEARCH_PINNED_POSTS: {data: {channelId: string; pinned: PostListResponse}};
    RECEIVED_SEARCH_TERM: {data: {teamId: string; params: SearchParams; isEnd: boolean}};
    REMOVE_SEARCH_POSTS: Step;
    REMOVE_SEARCH_TERM: {data: {teamId: string; terms: string}};
}

export interface TeamTypes {
    GET_TEAMS_REQUEST: Step;
    GET_TEAMS_SUCCESS: Step;
    GET_TEAMS_FAILURE: Failure;
    MY_TEAMS_REQUEST: Step;
    MY_TEAMS_SUCCESS: Step;
    MY_TEAMS_FAILURE: Failure;
    JOIN_TEAM_REQUEST: Step;
    JOIN_TEAM_SUCCESS: Step;
    JOIN_TEAM_FAILURE: Failure;
    CREATED_TEAM: {data: TeamRecord};
    SELECT_TEAM: {data: string};
    UPDATED_TEAM: {data: TeamRecord};
    PATCHED_TEAM: {data: TeamRecord};
    RECEIVED_TEAM: {data: TeamRecord};
    RECEIVED_TEAMS: {data: Record<string, TeamRecord>};
    RECEIVED_TEAM_DELETED: {data: {id: string}};
    RECEIVED_TEAMS_LIST: {data: TeamRecord[]};
    RECEIVED_MY_TEAM_MEMBERS: {data: TeamMemberRecord[]};
    RECEIVED_MY_TEAM_MEMBER: {data: TeamMemberRecord};
    RECEIVED_TEAM_MEMBERS: {data?: TeamMemberRecord[]};
    RECEIVED_MEMBERS_IN_TEAM: {data?: TeamMemberRecord[]};
    RECEIVED_MEMBER_IN_TEAM: {data: TeamMemberRecord};
    REMOVE_MEMBER_FROM_TEAM: {data: {team_id: string; user_id: string}};
    RECEIVED_TEAM_STATS: {data: TeamStatsRecord};
    RECEIVED_MY_TEAM_UNREADS: {data: TeamUnreadRecord[]};
    LEAVE_TEAM: {data?: TeamRecord};
    RECEIVED_TOTAL_TEAM_COUNT: {data: number};
}

export interface ThreadTypes {
    ALL_TEAM_THREADS_READ: {data: {team_id: string}};
    FOLLOW_CHANGED_THREAD: {data: {id: string; team_id: string; following: boolean}};
    READ_CHANGED_THREAD: {
        data: {
            id: string;
            teamId: string;
            channelId?: string;
            lastViewedAt: number;
            prevUnreadMentions: number;
            newUnreadMentions: number;
            prevUnreadReplies: number;
            newUnreadReplies: number;
        };
    };
    RECEIVED_THREAD: {data: {thread: UserThreadRecord; team_id: string}};
    RECEIVED_THREADS: {data: UserThreadList & {team_id: string; removeOldThreads?: boolean}};
}

/** What the app learns of the signed-in user in one go, after signing in and at each start. */
export interface LoginData {
    url: string;
    user?: UserRecord;
    config?: ClientConfig;
    preferences?: PreferenceRecord[];
    teams?: TeamRecord[];
    teamMembers?: TeamMemberRecord[];
    teamUnreads?: TeamUnreadRecord[];
}

export interface ChannelProfiles {
    channelId: string;
    users: UserRecord[];
    statuses?: UserStatusRecord[];
}

export interface UserTypes {
    LOGIN_REQUEST: Step;
    LOGIN_SUCCESS: Step;
    LOGIN_FAILURE: Failure;
    REVOKE_ALL_USER_SESSIONS_SUCCESS: {data: {isCurrentUser: boolean}};
    REVOKE_SESSIONS_FOR_ALL_USERS_SUCCESS: Step;
    CHECK_MFA_REQUEST: Step;
    CHECK_MFA_SUCCESS: Step;
    CHECK_MFA_FAILURE: Failure;
    AUTOCOMPLETE_USERS_REQUEST: Step;
    AUTOCOMPLETE_USERS_SUCCESS: Step;
    AUTOCOMPLETE_USERS_FAILURE: Failure;
    UPDATE_ME_REQUEST: Step;
    UPDATE_ME_SUCCESS: Step;
    UPDATE_ME_FAILURE: Failure;
    RECEIVED_ME: {data: UserRecord};
    RECEIVED_TERMS_OF_SERVICE_STATUS: {data: TermsOfServiceStatus};
    RECEIVED_PROFILE: {data: UserRecord};
    RECEIVED_PROFILES: {data: Profiles};
    RECEIVED_PROFILES_LIST: {data: UserRecord[]};
    RECEIVED_PROFILES_IN_TEAM: ProfilesIn;
    RECEIVED_PROFILE_IN_TEAM: UserIn;
    RECEIVED_PROFILES_LIST_IN_TEAM: UsersIn;
    RECEIVED_PROFILE_NOT_IN_TEAM: UserIn;
    RECEIVED_PROFILES_LIST_NOT_IN_TEAM: UsersIn;
    RECEIVED_PROFILES_LIST_NOT_IN_TEAM_AND_REPLACE: UsersIn;
    RECEIVED_PROFILE_WITHOUT_TEAM: {data: Record<string, string>};
    RECEIVED_PROFILES_LIST_WITHOUT_TEAM: {data: UserRecord[]};
    RECEIVED_PROFILES_IN_CHANNEL: ProfilesIn;
    RECEIVED_PROFILES_LIST_IN_CHANNEL: UsersIn;
    RECEIVED_PROFILE_IN_CHANNEL: UserIn;
    RECEIVED_PROFILES_NOT_IN_CHANNEL: ProfilesIn;
    RECEIVED_PROFILES_LIST_NOT_IN_CHANNEL: UsersIn;
    RECEIVED_PROFILES_LIST_NOT_IN_CHANNEL_AND_REPLACE: UsersIn;
    RECEIVED_PROFILE_NOT_IN_CHANNEL: UserIn;
    RECEIVED_SESSIONS: {data: SessionRecord[]};
    RECEIVED_REVOKED_SESSION: {sessionId: string};
    RECEIVED_STATUS: {data: UserStatusRecord};
    RECEIVED_STATUSES: {data: UserStatusRecord[]};
    RECEIVED_MY_USER_ACCESS_TOKEN: {data: UserAccessTokenRecord};
    RECEIVED_MY_USER_ACCESS_TOKENS: {data: UserAccessTokenRecord[]};
    CLEAR_MY_USER_ACCESS_TOKENS: Step;
    REVOKED_USER_ACCESS_TOKEN: {data: string};
    DISABLED_USER_ACCESS_TOKEN: {data: string};
    ENABLED_USER_ACCESS_TOKEN: {data: string};
    PROFILE_NO_LONGER_VISIBLE: {data: {user_id: string}};
    LOGIN: {data: LoginData};
    RECEIVED_BATCHED_PROFILES_IN_CHANNEL: {data?: Array<{data: ChannelProfiles}>};
}

export interface ViewTypes {
    DATA_CLEANUP: {payload: GlobalState};
    SERVER_URL_CHANGED: {serverUrl: string};
    POST_DRAFT_CHANGED: {channelId: string; draft: string};
    COMMENT_DRAFT_CHANGED: {rootId: string; draft: string};
    SEARCH_DRAFT_CHANGED: {text: string};
    COMMENT_DRAFT_SELECTION_CHANGED: {rootId: string; cursorPosition: number};
    SET_POST_DRAFT: {channelId: string; draft: string; files: DraftFile[]};
    SET_COMMENT_DRAFT: {rootId: string; draft: string; files: DraftFile[]};
    SET_TEMP_UPLOAD_FILES_FOR_POST_DRAFT: DraftKey & {clientIds: DraftFile[]};
    RETRY_UPLOAD_FILE_FOR_POST: DraftKey & {clientId: string};
    CLEAR_FILES_FOR_POST_DRAFT: DraftKey;
    CLEAR_FAILED_FILES_FOR_POST_DRAFT: DraftKey;
    REMOVE_FILE_FROM_POST_DRAFT: DraftKey & {clientId: string};
    REMOVE_LAST_FILE_FROM_POST_DRAFT: DraftKey;
    SET_CHANNEL_LOADER: {loading: boolean};
    SET_CHANNEL_REFRESHING: {loading: boolean};
    SET_CHANNEL_RETRY_FAILED: {failed: boolean};
    SET_CHANNEL_DISPLAY_NAME: {displayName?: string};
    REMOVE_LAST_CHANNEL_FOR_TEAM: {data: {teamId: string; channelId?: string}};
    LOADING_POSTS: {channelId: string; data: boolean};
    SET_LOAD_MORE_POSTS_VISIBLE: {data: boolean};
    RECEIVED_POSTS_FOR_CHANNEL_AT_TIME: {channelId: string; time: number};
    ADD_RECENT_EMOJI: {emoji: string};
    ADD_RECENT_EMOJI_ARRAY: {emojis: string[]};
    ANNOUNCEMENT_BANNER: {data: string};
    INCREMENT_EMOJI_PICKER_PAGE: Step;
    SET_DEEP_LINK_URL: {url: string};
    SET_PROFILE_IMAGE_URI: {imageUri: string};
    SELECTED_ACTION_MENU: {data: MenuActionRequest};
    SUBMIT_ATTACHMENT_MENU_ACTION: {postId: string; data: MenuChoices};
    VIEWING_GLOBAL_THREADS_SCREEN: Step;
    NOT_VIEWING_GLOBAL_THREADS_SCREEN: Step;
    VIEWING_GLOBAL_THREADS_UNREADS: Step;
    VIEWING_GLOBAL_THREADS_ALL: Step;
    THREAD_LAST_VIEWED_AT: {data: {threadId: string; lastViewedAt: number}};
}

export interface DeviceTypes {
    CONNECTION_CHANGED: {data: boolean};
    DEVICE_DIMENSIONS_CHANGED: {data: Dimension};
    DEVICE_TYPE_CHANGED: {data: boolean};
    DEVICE_ORIENTATION_CHANGED: {data: Orientation};
}

export interface TypingData {
    /** The channel id, directly followed by the thread's root id. */
    id: string;
    userId: string;
    now: number;
}

/** The types whose names other code spells: the store's own steps, and two events of the server. */
export interface LifecycleTypes {
    /** Replaces the whole tree; what the given one lacks begins anew. */
    offline_store_purge: {data: {[Name in keyof GlobalState]?: Partial<GlobalState[Name]>}};
    'app/REHYDRATED': Step;
    store_hydration_complete: Step;
    /** The tree begins: no slice handles it, so each answers with its initial value. */
    'persist/START': Step;
    /** Carries the stored tree, and the actions that had to wait for it. */
    'persist/RESTORE': {payload?: PersistedTree; held?: Array<Action | BatchedAction>};
    typing: {data: TypingData};
    stop_typing: {data: TypingData};
}

export interface ActionPayloads
    extends AppsTypes,
        BotTypes,
        CallsTypes,
        ChannelCategoryTypes,
        ChannelTypes,
        DeviceTypes,
        EmojiTypes,
        ErrorTypes,
        FileTypes,
        GeneralTypes,
        GifTypes,
        GroupTypes,
        IntegrationTypes,
        LifecycleTypes,
        PostTypes,
        PreferenceTypes,
        RemoteClusterTypes,
        RoleTypes,
        SearchTypes,
        TeamTypes,
        ThreadTypes,
        UserTypes,
        ViewTypes {}

export type ActionType = keyof ActionPayloads;
export type ActionOf<T extends ActionType> = {type: T} & ActionPayloads[T];
export type Action = {[T in ActionType]: ActionOf<T>}[ActionType];

/** Several actions that the reducers apply in order, in one store update. */
export interface BatchedAction {
    type: string;
    meta: {batch: true};
    payload: Action[];
}

export const DEFAULT_BATCH = 'BATCHING_REDUCER.BATCH';

export function batchActions(payload: Action[], name = DEFAULT_BATCH): BatchedAction {
    return {type: name, meta: {batch: true}, payload};
}

export function isBatch(action: Action | BatchedAction): action is BatchedAction {
    return 'meta' in action && action.meta.batch;
}
