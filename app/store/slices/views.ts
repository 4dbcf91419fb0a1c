import {deviceLocales} from '@platform/device';
import {BuildConfig} from '@/config';
import type {DraftFile, DraftKey} from '@/model/drafts';
import type {MenuChoices, SelectorRequest} from '@/model/integrations';
import type {GlobalState, ViewsState} from '@/store/state';
import type {ById} from '@/utils/records';
import {drop, merge, put, putOrDrop, removeItem} from '@/utils/records';
import {combineReducers, type NoData, slice} from '../slice';
import {channelView} from './views/channel';
import {threadDrafts} from './views/thread_drafts';

export interface ViewActions {
    /** Cleans up the state in the payload. No slice handles this action, so the store doesn't change. */
    DATA_CLEANUP: {payload: GlobalState};
    SERVER_URL_CHANGED: {serverUrl: string};
    POST_DRAFT_CHANGED: {channelId: string; draft: string};
    COMMENT_DRAFT_CHANGED: {rootId: string; draft: string};
    /** Without texts, removes those of the form. */
    FORM_TEXTS_CHANGED: {formId: string; texts?: ById<string>};
    SET_POST_DRAFT: {channelId: string; draft: string; files: DraftFile[]};
    SET_COMMENT_DRAFT: {rootId: string; draft: string; files: DraftFile[]};
    /** Adds files to a draft and marks them as being uploaded. `clientIds` are the files themselves. */
    SET_TEMP_UPLOAD_FILES_FOR_POST_DRAFT: DraftKey & {clientIds: DraftFile[]};
    RETRY_UPLOAD_FILE_FOR_POST: DraftKey & {clientId: string};
    CLEAR_FILES_FOR_POST_DRAFT: DraftKey;
    CLEAR_FAILED_FILES_FOR_POST_DRAFT: DraftKey;
    REMOVE_FILE_FROM_POST_DRAFT: DraftKey & {clientId: string};
    SET_CHANNEL_COVERED: {data: boolean};
    SET_CHANNEL_LOADER: {loading: boolean};
    SET_CHANNEL_RETRY_FAILED: {failed: boolean};
    SET_CHANNEL_DISPLAY_NAME: {displayName?: string};
    /** Removes a channel from the last viewed ones of a team. */
    REMOVE_LAST_CHANNEL_FOR_TEAM: {data: {teamId: string; channelId?: string}};
    LOADING_POSTS: {channelId: string; data: boolean};
    SET_LOAD_MORE_POSTS_VISIBLE: {data: boolean};
    /** The stored posts of the channel were up to date at this time. */
    RECEIVED_POSTS_FOR_CHANNEL_AT_TIME: {channelId: string; time: number};
    ADD_RECENT_EMOJI: {emoji: string};
    ADD_RECENT_EMOJI_ARRAY: {emojis: string[]};
    /** The user has dismissed the banner with this text. */
    ANNOUNCEMENT_BANNER: {data: string};
    INCREMENT_EMOJI_PICKER_PAGE: NoData;
    SET_DEEP_LINK_URL: {url: string};
    SET_PROFILE_IMAGE_URI: {imageUri: string};
    /** Stores the menu that the selector screen shows. */
    SELECTED_ACTION_MENU: {data: SelectorRequest};
    /** Stores the options that the user has chosen in the menus of a post. */
    SUBMIT_ATTACHMENT_MENU_ACTION: {postId: string; data: MenuChoices};
    VIEWING_GLOBAL_THREADS_SCREEN: NoData;
    NOT_VIEWING_GLOBAL_THREADS_SCREEN: NoData;
    VIEWING_GLOBAL_THREADS_UNREADS: NoData;
    VIEWING_GLOBAL_THREADS_ALL: NoData;
    THREAD_LAST_VIEWED_AT: {data: {threadId: string; lastViewedAt: number}};

    /* Unused: only app/unused dispatches these, if anything. */
    SEARCH_DRAFT_CHANGED: {text: string};
    COMMENT_DRAFT_SELECTION_CHANGED: {rootId: string; cursorPosition: number};
    REMOVE_LAST_FILE_FROM_POST_DRAFT: DraftKey;
    SET_CHANNEL_REFRESHING: {loading: boolean};
}

const MAX_RECENT_EMOJIS = 27;
const MAX_LAST_CHANNELS = 5;
/** An app can open a new form each time. Without a limit, the texts in those that the user closes would add up. */
const MAX_KEPT_FORMS = 50;

const moveToFront = (list: string[], item: string, maxLength: number) =>
    list[0] === item ? list : [item, ...removeItem(list, item)].slice(0, maxLength);

/** Thread id to the time that decides where the line above the new replies is shown. */
export const lastViewedAt = slice<ById<number>>(
    {},
    {THREAD_LAST_VIEWED_AT: (times, {data}) => put(times, data.threadId, data.lastViewedAt)},
);

/** The state of the screens. It exists only on this device. `ViewsState` describes the fields. */
export const views = combineReducers<ViewsState>({
    announcement: slice('', {
        ANNOUNCEMENT_BANNER: (_, {data}) => data,
        RECEIVED_LOCAL_DATA: (text, {data: {settings}}) => settings?.announcement ?? text,
    }),
    channel: channelView,
    formTexts: slice<ViewsState['formTexts']>(
        {},
        {
            FORM_TEXTS_CHANGED(forms, {formId, texts}) {
                const next = putOrDrop(drop(forms, formId), {[formId]: texts});
                return drop(next, ...Object.keys(next).slice(0, -MAX_KEPT_FORMS));
            },
            RECEIVED_LOCAL_DATA: (forms, {data}) => putOrDrop(forms, data.formTexts),
        },
    ),
    i18n: combineReducers({
        locale: slice(deviceLocales()[0] ?? '', {RECEIVED_ME: (locale, {data}) => data.locale || locale}),
    }),
    recentEmojis: slice<string[]>([], {
        ADD_RECENT_EMOJI: (emojis, {emoji}) => moveToFront(emojis, emoji, MAX_RECENT_EMOJIS),
        ADD_RECENT_EMOJI_ARRAY: (recent, {emojis}) =>
            emojis.reduce((list, emoji) => moveToFront(list, emoji, MAX_RECENT_EMOJIS), recent),
        RECEIVED_LOCAL_DATA: (emojis, {data: {settings}}) => settings?.recentEmojis ?? emojis,
    }),
    root: combineReducers({
        deepLinkURL: slice('', {SET_DEEP_LINK_URL: (_, {url}) => url}),
        hydrationComplete: slice(false, {'app/REHYDRATED': () => true, store_hydration_complete: () => true}),
    }),
    search: slice('', {SEARCH_DRAFT_CHANGED: (_, {text}) => text}),
    selectServer: combineReducers({
        serverUrl: slice(BuildConfig.DefaultServerUrl, {SERVER_URL_CHANGED: (_, {serverUrl}) => serverUrl}),
    }),
    team: combineReducers({
        lastTeamId: slice('', {SELECT_TEAM: (_, {data}) => data}),
        lastChannelForTeam: slice<ById<string[]>>(
            {},
            {
                SELECT_CHANNEL: (visited, {extra: {channel, teamId} = {}}) =>
                    channel?.id && teamId
                        ? put(visited, teamId, moveToFront(visited[teamId] ?? [], channel.id, MAX_LAST_CHANNELS))
                        : visited,
                REMOVE_LAST_CHANNEL_FOR_TEAM: (visited, {data: {teamId, channelId}}) => {
                    const channels = visited[teamId];
                    return channels && channelId ? put(visited, teamId, removeItem(channels, channelId)) : visited;
                },
            },
        ),
    }),
    thread: combineReducers({drafts: threadDrafts}),
    user: combineReducers({profileImageUri: slice('', {SET_PROFILE_IMAGE_URI: (_, {imageUri}) => imageUri})}),
    emoji: combineReducers({emojiPickerCustomPage: slice(0, {INCREMENT_EMOJI_PICKER_PAGE: page => page + 1})}),
    post: combineReducers<ViewsState['post']>({
        selectedMenuAction: slice({}, {SELECTED_ACTION_MENU: (_, {data}) => data}),
        submittedMenuActions: slice<ById<MenuChoices>>(
            {},
            {
                SUBMIT_ATTACHMENT_MENU_ACTION: (chosen, {postId, data}) =>
                    put(chosen, postId, merge(chosen[postId] ?? {}, data)),
            },
        ),
    }),
    threads: combineReducers({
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
