/*
 * Builds the requests for posts and hands them to the shared `api`, together with the shape that
 * checks the response. The options of callers pass through small query helpers, which fill in
 * defaults and use the names that the server expects. Where an action is counted, `api.track` is
 * called before the request is made, whatever its outcome. Searches and post actions each have one
 * function that makes the request, and a simpler variant that calls it.
 */
import type {PostRecord} from '@/model/posts/types';
import type {SearchParams} from '@/model/search';
import {DEFAULT_LIMIT_AFTER, DEFAULT_LIMIT_BEFORE, PER_PAGE_DEFAULT} from './constants';
import type {ClientCore} from './core';
import {path} from './path';
import {channelUnreadShape, fileShape, noData, postListShape, postSearchShape, postShape} from './response_shapes';
import {list, record} from './shape';

export interface ThreadOptions {
    /** Whether the response includes all replies in the posts' threads. True by default. */
    fetchThreads?: boolean;
    /** Leaves out the replies in the posts of a channel. Root posts have the number of replies and the participants. */
    collapsedThreads?: boolean;
    /** Whether the participants come with their profiles. */
    collapsedThreadsExtended?: boolean;
}

export interface PostPageOptions extends ThreadOptions {
    /**
     * Counted from 0, which is also the default.
     */
    page?: number;
    perPage?: number;
}

interface UnreadPostsOptions extends ThreadOptions {
    limitBefore?: number;
    limitAfter?: number;
}

interface FlaggedPostsOptions {
    channelId?: string;
    teamId?: string;
    page?: number;
    perPage?: number;
}

/**
 * The server's flag has the opposite meaning, so `fetchThreads` is inverted: without options,
 * `skipFetchThreads` is false and the replies are loaded. The three flags are sent even if the
 * caller sets none.
 */
const threadQuery = ({fetchThreads = true, collapsedThreads = false, collapsedThreadsExtended = false}) => ({
    skipFetchThreads: !fetchThreads,
    collapsedThreads,
    collapsedThreadsExtended,
});

/**
 * Separates the page from the thread options. `{page: 2, collapsedThreads: true}` gives `page` 2,
 * `per_page` 60 and the three thread flags, of which only `collapsedThreads` is true.
 * `threadQuery` picks the names it knows, so an unknown option doesn't reach the URL.
 */
const pageQuery = ({page = 0, perPage = PER_PAGE_DEFAULT, ...threads}: PostPageOptions) => ({
    page,
    per_page: perPage,
    ...threadQuery(threads),
});

export interface PostActionResponse {
    status?: string;
    /** Opens an interactive dialog. */
    trigger_id?: string;
}

/** The id of a post and the fields to change. */
type PostPatch = Partial<PostRecord> & Pick<PostRecord, 'id'>;

/**
 * Operations for posts: writing, loading, searching, pinning and marking them as unread, and the buttons and menus of
 * integrations. `ReactionsMixin` has reactions, and posts are saved as preferences.
 */
export function PostsMixin(api: ClientCore) {
    // An empty team id needs the route without a team, as it would otherwise give
    // `/teams//posts/search`. The event then has an empty `team_id`.
    const searchPostsWithParams = (teamId: string, params: SearchParams) =>
        api
            .track('api_posts_search', {team_id: teamId})
            .post(postSearchShape, teamId ? path`/teams/${teamId}/posts/search` : path`/posts/search`, params);

    // Buttons and menus share this request, and a selected option that isn't empty counts as a
    // menu. The action's id is encoded as one segment, so `ask/me` becomes `ask%2Fme`. An empty
    // cookie becomes undefined, which JSON leaves out of the body.
    const doPostActionWithCookie = (postId: string, actionId: string, cookie: string, selected_option = '') =>
        api
            .track(
                selected_option ? 'api_interactive_messages_menu_selected' : 'api_interactive_messages_button_clicked',
            )
            .post(record<PostActionResponse>(), path`/posts/${postId}/actions/${actionId}`, {
                selected_option,
                cookie: cookie || undefined,
            });

    return {
        // A reply counts as two events, first `api_posts_create` and then `api_posts_replied`. An
        // empty or missing `root_id` means a root post, with the first event only.
        createPost: (post: Partial<PostRecord>) => {
            const {channel_id, root_id} = post;
            api.track('api_posts_create', {channel_id});
            if (root_id) {
                api.track('api_posts_replied', {channel_id});
            }
            return api.post(postShape, path`/posts`, post);
        },
        updatePost: (post: PostRecord) =>
            api.track('api_posts_update', {channel_id: post.channel_id}).put(postShape, path`/posts/${post.id}`, post),
        // The event has a `channel_id` only if the patch includes that field.
        patchPost: (patch: PostPatch) =>
            api
                .track('api_posts_patch', {channel_id: patch.channel_id})
                .put(postShape, path`/posts/${patch.id}/patch`, patch),
        deletePost: (postId: string) => api.track('api_posts_delete').delete(noData, path`/posts/${postId}`),
        getPost: (postId: string) => api.get(postShape, path`/posts/${postId}`),
        getPostThread: (postId: string, threads: ThreadOptions = {}) =>
            api.get(postListShape, path`/posts/${postId}/thread`, threadQuery(threads)),
        getFileInfosForPost: (postId: string) => api.get(list(fileShape), path`/posts/${postId}/files/info`),
        pinPost: (postId: string) => api.track('api_posts_pin').post(noData, path`/posts/${postId}/pin`),
        unpinPost: (postId: string) => api.track('api_posts_unpin').post(noData, path`/posts/${postId}/unpin`),
        // The response is the read state of the post's channel and not the post, hence the
        // different shape.
        markPostAsUnread: (userId: string, postId: string) =>
            api
                .track('api_post_set_unread_post')
                .post(channelUnreadShape, path`/users/${userId}/posts/${postId}/set_unread`, {
                    collapsed_threads_supported: true,
                }),

        getPosts: (channelId: string, options: PostPageOptions = {}) =>
            api.get(postListShape, path`/channels/${channelId}/posts`, pageQuery(options)),
        // Sends `since` in place of a page, so the request sets no limit to the number of posts.
        getPostsSince: (channelId: string, since: number, threads: ThreadOptions = {}) =>
            api.get(postListShape, path`/channels/${channelId}/posts`, {since, ...threadQuery(threads)}),
        // Uses the same route as `getPosts`, with `before` added. `pageQuery` returns only its own
        // names, so no option can replace `before`.
        getPostsBefore: (channel_id: string, postId: string, options: PostPageOptions = {}) =>
            api
                .track('api_posts_get_before', {channel_id})
                .get(postListShape, path`/channels/${channel_id}/posts`, {before: postId, ...pageQuery(options)}),
        getPostsAfter: (channel_id: string, postId: string, options: PostPageOptions = {}) =>
            api
                .track('api_posts_get_after', {channel_id})
                .get(postListShape, path`/channels/${channel_id}/posts`, {after: postId, ...pageQuery(options)}),
        /** The posts before and after the first unread one. */
        getPostsUnread: (
            channelId: string,
            userId: string,
            {limitBefore = DEFAULT_LIMIT_BEFORE, limitAfter = DEFAULT_LIMIT_AFTER, ...threads}: UnreadPostsOptions = {},
        ) =>
            api.get(postListShape, path`/users/${userId}/channels/${channelId}/posts/unread`, {
                limit_before: limitBefore,
                limit_after: limitAfter,
                ...threadQuery(threads),
            }),
        getPinnedPosts: (channel_id: string) =>
            api.track('api_posts_get_pinned', {channel_id}).get(postListShape, path`/channels/${channel_id}/pinned`),
        // The options are renamed here to the names used in the query. Without a channel or team,
        // the URL still has `channel_id=&team_id=`, because empty texts aren't left out as
        // undefined is.
        getFlaggedPosts: (
            userId: string,
            {
                channelId: channel_id = '',
                teamId: team_id = '',
                page = 0,
                perPage: per_page = PER_PAGE_DEFAULT,
            }: FlaggedPostsOptions = {},
        ) =>
            api
                .track('api_posts_get_flagged', {team_id})
                .get(postListShape, path`/users/${userId}/posts/flagged`, {channel_id, team_id, page, per_page}),

        searchPostsWithParams,
        searchPosts: (teamId: string, terms: string, is_or_search: boolean) =>
            searchPostsWithParams(teamId, {terms, is_or_search}),

        doPostActionWithCookie,
        // The empty cookie is dropped on the way, so a button sends just `{"selected_option":""}`.
        doPostAction: (postId: string, actionId: string, selectedOption = '') =>
            doPostActionWithCookie(postId, actionId, '', selectedOption),
    };
}
