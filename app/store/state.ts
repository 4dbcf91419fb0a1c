import type {AppBindingRecord, AppFormRecord} from '@/model/apps/types';
import type {VoiceCall} from '@/model/calls';
import type {
    ChannelCategoryRecord,
    ChannelMemberRecord,
    ChannelRecord,
    ChannelStatsRecord,
    CountedPosts,
    GroupAssociation,
    GroupMemberCountRecord,
    KeptUnreadChannel,
} from '@/model/channels/types';
import type {Dimension, Orientation} from '@/model/device';
import type {MessageDraft} from '@/model/drafts';
import type {CustomEmojiRecord} from '@/model/emojis/types';
import type {FileInfoRecord} from '@/model/files/types';
import type {GifRecord, GifSearch} from '@/model/gifs';
import type {GroupMembersEntry, GroupRecord, GroupSyncables} from '@/model/groups';
import type {
    CommandRecord,
    CommandSuggestion,
    InteractiveDialogRecord,
    MenuChoices,
    SelectorRequest,
} from '@/model/integrations';
import type {LinkMetadata, MessagesHistory, PostBlock, ReactionRecord, StoredPost} from '@/model/posts/types';
import type {ErrorEntry, RequestState} from '@/model/requests';
import type {RoleRecord} from '@/model/roles/roles';
import type {CurrentSearch, RecentSearch} from '@/model/search';
import type {ClientConfig, DataRetentionPolicies, RemoteClusterRecord} from '@/model/server';
import type {PreferenceRecord} from '@/model/settings/preferences';
import type {TeamMemberRecord, TeamRecord, TeamStatsRecord} from '@/model/teams/types';
import type {StoredThread, ThreadCountsRecord} from '@/model/threads';
import type {BotRecord, SessionRecord, UserAccessTokenRecord, UserRecord} from '@/model/users/types';
import type {ImmutableMap} from '@/utils/immutable_map';
import type {ById} from '@/utils/records';
import type {SetsById} from '@/utils/sets';

export interface GeneralState {
    /** Whether the app is visible. */
    appState: boolean;
    credentials: {url?: string};
    config: ClientConfig;
    dataRetention: {
        policies?: DataRetentionPolicies;
        /** The time of the last clean-up that applied a policy. */
        lastCleanUpAt?: number | string | null;
    };
    /** Identifies the device for push notifications. */
    deviceToken: string;
    serverVersion: string;
    timezones: string[];
}

export interface UsersState {
    currentUserId: string;
    mySessions: SessionRecord[];
    myUserAccessTokens: ById<UserAccessTokenRecord>;
    profiles: ImmutableMap<UserRecord>;
    profilesInTeam: SetsById;
    /** Users who are known not to be members. A user in neither set is unknown. */
    profilesNotInTeam: SetsById;
    profilesWithoutTeam: Set<string>;
    profilesInChannel: SetsById;
    profilesNotInChannel: SetsById;
    statuses: ImmutableMap<string>;
    /** Whether the user has chosen the status. */
    isManualStatus: ImmutableMap<boolean | undefined>;
}

export interface TeamsState {
    currentTeamId: string;
    teams: ById<TeamRecord>;
    myMembers: ById<TeamMemberRecord>;
    membersInTeam: ById<ById<TeamMemberRecord>>;
    stats: ById<TeamStatsRecord>;
    groupsAssociatedToTeam: ById<GroupAssociation>;
    totalCount: number;
}

export interface ChannelsState {
    currentChannelId: string;
    /** Keeps the order in which channels were first stored. */
    channels: ById<ChannelRecord>;
    /** Direct and group channels are listed under the empty team id. */
    channelsInTeam: SetsById;
    countedPosts: ById<CountedPosts>;
    /** The user's memberships by channel id. A channel without an entry is not one of the user's. */
    myMembers: ById<ChannelMemberRecord>;
    membersInChannel: ById<ById<ChannelMemberRecord>>;
    stats: ById<ChannelStatsRecord>;
    groupsAssociatedToChannel: ById<GroupAssociation>;
    /** Channels on the server, as the last counted list reported. */
    totalCount: number;
    /** Channels that the user marked as unread and has not viewed since. */
    manuallyUnread: ById<true>;
    channelMemberCountsByGroup: ById<ById<GroupMemberCountRecord>>;
}

export interface ChannelCategoriesState {
    /** In the order of the sidebar. */
    byId: ById<ChannelCategoryRecord | undefined>;
    orderByTeam: ById<string[]>;
}

export interface PostsState {
    posts: ImmutableMap<StoredPost>;
    /** The temporary ids of posts that are being sent. */
    pendingPostIds: string[];
    postsInChannel: ById<PostBlock[]>;
    /** Root post id to reply ids, in the order of arrival. */
    postsInThread: ImmutableMap<string[]>;
    /** The root post of the open thread, or empty. */
    selectedPostId: string;
    /** The post that a link led to, or empty. */
    currentFocusedPostId: string;
    /** Post id to its reactions, keyed by user id, "-" and emoji name. */
    reactions: ImmutableMap<ById<ReactionRecord>>;
    /** Post id to URL to link preview. Previews that were requested without a post are stored under their URL. */
    openGraph: ImmutableMap<ById<LinkMetadata> | LinkMetadata>;
    messagesHistory: MessagesHistory;
    /** Shortened link to the URL to which it redirects. */
    expandedURLs: ById<string>;
}

export interface FilesState {
    files: ImmutableMap<FileInfoRecord>;
    fileIdsByPostId: ImmutableMap<string[]>;
    filePublicLink: {link: string};
}

export interface ThreadsState {
    threads: ById<StoredThread>;
    threadsInTeam: ById<string[]>;
    counts: ById<ThreadCountsRecord>;
}

export interface SearchState {
    /** The loaded part of the list of saved posts. Whether a post is saved is in the preferences. */
    flagged: string[];
    /** Channel id to the ids of its pinned posts, as far as they are loaded. */
    pinned: ById<string[]>;
    /** The ids of the posts that the last search has found. */
    results: string[];
    /** Post id to the words that the search has found in it. */
    matches: ById<string[]>;
    /** Team id to the terms of earlier searches. */
    recent: ById<RecentSearch[]>;
    /** Team id to the latest search. */
    current: ById<CurrentSearch>;
    /** Whether the first page of a search is loading. */
    isSearchingTerm: boolean;
    /** Whether a later page of a search is loading. */
    isSearchGettingMore: boolean;
}

export interface EmojisState {
    customEmoji: ById<CustomEmojiRecord>;
    /** Names for which the server has no custom emoji. */
    nonExistentEmoji: Set<string>;
}

export interface GifsState {
    app: Record<string, unknown>;
    categories: {
        isFetching?: boolean;
        cursor?: string;
        hasMore?: boolean;
        tagsList?: Array<{tagName: string; gfyId: string}>;
        tagsDict?: ById<true>;
    };
    search: {
        searchText?: string;
        searchBarText?: string;
        scrollPosition?: number;
        priorLocation?: unknown;
        resultsByTerm?: ById<GifSearch>;
    };
    cache: {gifs?: ById<GifRecord>; updating?: boolean; [field: string]: unknown};
}

export interface AppsState {
    bindings: AppBindingRecord[];
    /** The forms of commands by the command's location. */
    bindingsForms: ById<AppFormRecord>;
    /** The bindings for the open thread, if it belongs to another channel than the current one. */
    threadBindings: AppBindingRecord[];
    threadBindingsChannelId: string;
    threadBindingsForms: ById<AppFormRecord>;
}

export interface IntegrationsState {
    /** The custom slash commands by id. */
    commands: ById<CommandRecord>;
    /** The built-in slash commands by trigger. */
    systemCommands: ById<CommandRecord>;
    /** The id that the user's last action got. Only the dialog with this id is opened. */
    dialogTriggerId: string;
    /** The channel of that action. Empty stands for the current one. */
    dialogChannelId: string;
    /** The thread of that action. Empty outside of threads. */
    dialogRootId: string;
    dialog: InteractiveDialogRecord | null;
    commandAutocompleteSuggestions: CommandSuggestion[];
}

export interface CallsState {
    calls: ById<VoiceCall>;
    enabled: ById<boolean>;
    /** Whether the fields above were loaded. They stay empty for a user without channels. */
    isLoaded: boolean;
    /** The channel of the call that the user has joined on this device. */
    joined: string;
    /** Whether the media of the joined call gets through. */
    isConnected: boolean;
    /** Whether the microphone on this device is unmuted. */
    isUnmuted: boolean;
    /** The local URL of the shared screen's video, or empty. */
    screenShareURL: string;
}

export interface GroupsState {
    myGroups: ById<GroupRecord>;
    /** Group id to the teams and channels to which the group is linked. */
    syncables: ById<GroupSyncables>;
    members: ById<GroupMembersEntry>;
    groups: ById<GroupRecord>;
}

export interface EntitiesState {
    general: GeneralState;
    users: UsersState;
    teams: TeamsState;
    channels: ChannelsState;
    posts: PostsState;
    files: FilesState;
    preferences: {myPreferences: ById<PreferenceRecord>};
    /** Channel id directly followed by the thread's root id, to user id, to the time of typing. */
    typing: ById<ById<number>>;
    integrations: IntegrationsState;
    emojis: EmojisState;
    gifs: GifsState;
    search: SearchState;
    /** The roles by name, and the names of those to load. */
    roles: {roles: ById<RoleRecord>; pending: Set<string>};
    groups: GroupsState;
    bots: {accounts: ById<BotRecord>};
    channelCategories: ChannelCategoriesState;
    threads: ThreadsState;
    remoteCluster: {info: ById<RemoteClusterRecord>};
    apps: AppsState;
    calls: CallsState;
}

export interface RequestsState {
    channels: Record<'getChannels' | 'getAllChannels' | 'myChannels' | 'createChannel' | 'updateChannel', RequestState>;
    files: Record<'uploadFiles', RequestState>;
    general: Record<'websocket', RequestState>;
    posts: Record<'createPost' | 'editPost' | 'getPostThread', RequestState>;
    teams: Record<'getTeams' | 'getMyTeams' | 'joinTeam', RequestState>;
    users: Record<'checkMfa' | 'login' | 'autocompleteUsers' | 'updateMe', RequestState>;
    search: Record<'flaggedPosts' | 'pinnedPosts', RequestState>;
    roles: Record<'getRolesByNames', RequestState>;
}

export interface WebsocketConnectionState {
    connected: boolean;
    lastConnectAt: number;
    lastDisconnectAt: number;
}

export interface AppState {
    build: string;
    version: string;
    /** The version that ran at the last start. Missing at the first start. */
    previousVersion?: string;
}

export interface DeviceState {
    /** Whether the device is online. */
    connection: boolean;
    dimension: Dimension;
    isTablet: boolean;
    orientation: Orientation;
    /** The setting for tablets that keeps the channel sidebar beside the channel. */
    permanentSidebar: boolean;
    /** The time zone, if it has changed since the app was started. Otherwise empty. */
    timezone: string;
}

export interface ViewsState {
    /** The text of the banner that the user dismissed. */
    announcement: string;
    channel: {
        /** The title while the current channel has no name of its own yet. */
        displayName: string;
        drafts: ById<MessageDraft>;
        /**
         * Whether another screen is open in front of the channel. Menus and sheets don't count, and threads of the channel
         * only if they are collapsed.
         */
        isCovered: boolean;
        /** Whether `ChannelLoader` shows its placeholder. */
        loading: boolean;
        refreshing: boolean;
        /** Whether older posts of a channel are loading. */
        loadingPosts: ById<boolean>;
        /** When a channel's newest posts were last loaded. */
        lastGetPosts: ById<number>;
        /** Whether the posts of the current channel failed to load. */
        retryFailed: boolean;
        /** Whether the server may have older posts of the current channel. */
        loadMorePostsVisible: boolean;
        /**
         * Only of the open channel, by its id: the time after which posts are new. The first one has the line "New Messages"
         * above it. `getNewMessages` also considers unread posts.
         */
        lastChannelViewTime: ById<number>;
        /** The current channel, if it was unread when the user opened it. It stays in the list of unread channels. */
        keepChannelIdAsUnread: KeptUnreadChannel | null;
        /** Only of the open channel, by its id: how many of the new messages are read already. See `getNewMessages`. */
        unreadMessageCount: ById<number>;
    };
    /** The texts that the user has changed in a form and not saved yet, by form and field. */
    formTexts: ById<ById<string>>;
    i18n: {locale: string};
    /** Most recent first. */
    recentEmojis: string[];
    /** The link that has opened the app, until it is followed, and whether the stored state is restored. */
    root: {deepLinkURL: string; hydrationComplete: boolean};
    /** The text in the search field. */
    search: string;
    selectServer: {serverUrl: string};
    team: {
        lastTeamId: string;
        /** Team id to the channels visited last, most recent first. */
        lastChannelForTeam: ById<string[]>;
    };
    thread: {drafts: ById<MessageDraft>};
    /** The local URL of the new profile picture while it is being uploaded. */
    user: {profileImageUri: string};
    /** The number of the page of custom emoji that the picker loads next. */
    emoji: {emojiPickerCustomPage: number};
    post: {
        /** The menu that the selector screen shows. */
        selectedMenuAction: Partial<SelectorRequest>;
        /** Post id to the choices in the post's menus. */
        submittedMenuActions: ById<MenuChoices>;
    };
    threads: {
        /** Thread id to the time that decides where the line above the new replies is shown. */
        lastViewedAt: ById<number>;
        /** Whether the list of all followed threads is open. */
        viewingGlobalThreads: boolean;
        /** Whether that list shows only unread threads. */
        viewingGlobalThreadsUnreads: boolean;
    };
}

export interface GlobalState {
    entities: EntitiesState;
    errors: ErrorEntry[];
    requests: RequestsState;
    websocket: WebsocketConnectionState;
    app: AppState;
    device: DeviceState;
    views: ViewsState;
    /** Whether the stored state is restored. Not stored itself. */
    _persist?: {rehydrated: boolean};
}
