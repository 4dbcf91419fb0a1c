import {deviceLocales} from '@platform/device';
import {BuildConfig} from '@/config';
import type {DraftFile, DraftKey} from '@/model/drafts';
import type {MenuChoices, SelectorRequest} from '@/model/integrations';
import type {GlobalState, ViewsState} from '@/store/state';
import type {ById} from '@/utils/records';
import {merge, put, removeItem} from '@/utils/records';
import {type Bare, combine, slice} from '../slice';
import {channel} from './views/channel';
import {threadDrafts} from './views/thread_drafts';

export interface ViewActions {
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
    INCREMENT_EMOJI_PICKER_PAGE: Bare;
    SET_DEEP_LINK_URL: {url: string};
    SET_PROFILE_IMAGE_URI: {imageUri: string};
    SELECTED_ACTION_MENU: {data: SelectorRequest};
    SUBMIT_ATTACHMENT_MENU_ACTION: {postId: string; data: MenuChoices};
    VIEWING_GLOBAL_THREADS_SCREEN: Bare;
    NOT_VIEWING_GLOBAL_THREADS_SCREEN: Bare;
    VIEWING_GLOBAL_THREADS_UNREADS: Bare;
    VIEWING_GLOBAL_THREADS_ALL: Bare;
    THREAD_LAST_VIEWED_AT: {data: {threadId: string; lastViewedAt: number}};
}

const RECENT_EMOJIS = 27;
const CHANNELS_PER_TEAM = 5;

const toFront = (list: string[], item: string, most: number) =>
    list[0] === item ? list : [item, ...removeItem(list, item)].slice(0, most);

export const lastViewedAt = slice<ById<number>>(
    {},
    {THREAD_LAST_VIEWED_AT: (times, {data}) => put(times, data.threadId, data.lastViewedAt)},
);

/** The state of the screens, which this device keeps to itself. */
export const views = combine<ViewsState>({
    announcement: slice('', {
        ANNOUNCEMENT_BANNER: (_, {data}) => data,
        RECEIVED_LOCAL_DATA: (text, {data: {settings}}) => settings?.announcement ?? text,
    }),
    channel,
    i18n: combine({
        locale: slice(deviceLocales()[0] ?? '', {RECEIVED_ME: (locale, {data}) => data.locale || locale}),
    }),
    recentEmojis: slice<string[]>([], {
        ADD_RECENT_EMOJI: (emojis, {emoji}) => toFront(emojis, emoji, RECENT_EMOJIS),
        ADD_RECENT_EMOJI_ARRAY: (recent, {emojis}) =>
            emojis.reduce((list, emoji) => toFront(list, emoji, RECENT_EMOJIS), recent),
        RECEIVED_LOCAL_DATA: (emojis, {data: {settings}}) => settings?.recentEmojis ?? emojis,
    }),
    root: combine({
        deepLinkURL: slice('', {SET_DEEP_LINK_URL: (_, {url}) => url}),
        hydrationComplete: slice(false, {'app/REHYDRATED': () => true, store_hydration_complete: () => true}),
    }),
    search: slice('', {SEARCH_DRAFT_CHANGED: (_, {text}) => text}),
    selectServer: combine({
        serverUrl: slice(BuildConfig.DefaultServerUrl, {SERVER_URL_CHANGED: (_, {serverUrl}) => serverUrl}),
    }),
    team: combine({
        lastTeamId: slice('', {SELECT_TEAM: (_, {data}) => data}),
        lastChannelForTeam: slice<ById<string[]>>(
            {},
            {
                SELECT_CHANNEL: (visited, {extra: {channel, teamId} = {}}) =>
                    channel?.id && teamId
                        ? put(visited, teamId, toFront(visited[teamId] ?? [], channel.id, CHANNELS_PER_TEAM))
                        : visited,
                REMOVE_LAST_CHANNEL_FOR_TEAM: (visited, {data: {teamId, channelId}}) => {
                    const channels = visited[teamId];
                    return channels && channelId ? put(visited, teamId, removeItem(channels, channelId)) : visited;
                },
            },
        ),
    }),
    thread: combine({drafts: threadDrafts}),
    user: combine({profileImageUri: slice('', {SET_PROFILE_IMAGE_URI: (_, {imageUri}) => imageUri})}),
    emoji: combine({emojiPickerCustomPage: slice(0, {INCREMENT_EMOJI_PICKER_PAGE: page => page + 1})}),
    post: combine<ViewsState['post']>({
        selectedMenuAction: slice({}, {SELECTED_ACTION_MENU: (_, {data}) => data}),
        submittedMenuActions: slice<ById<MenuChoices>>(
            {},
            {
                SUBMIT_ATTACHMENT_MENU_ACTION: (chosen, {postId, data}) =>
                    put(chosen, postId, merge(chosen[postId] ?? {}, data)),
            },
        ),
    }),
    threads: combine({
        lastViewedAt,
        viewingGlobalThreads: slice(false, {
            VIEWING_GLOBAL_THREADS_SCREEN: () => true,
            NOT_VIEWING_GLOBAL_THREADS_SCREEN: () => false,
        }),
        viewingGlobalThreadsUnreads: slice(false, {
            VIEWING_GLOBAL_THREADS_UNREADS: () => true,
            VIEWING_GLOBAL_THREADS_ALL: () => false,
        }),
    }),
});
