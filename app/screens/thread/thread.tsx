/*
 * Shows one thread on its own screen: the list of its posts, a banner to retry a failed load and a
 * box for replies. The post ids in the store drive what is visible: a spinner or an error page
 * stands in while there are none, and the screen closes once they have been there and vanish. The
 * list reports its position, which reaches `useReadMarks` through `isAtEnd` and `isAllSeen`.
 * Several effects do their work in the cleanup, so they act when the screen closes or their
 * dependencies change, not when it opens.
 */
import {useEffect, useRef, useState} from 'react';
import {rescueReplies} from '@/actions/drafts/save_draft';
import {threadPosts} from '@/actions/posts/loading/load_posts';
import {clearThreadAppBindings, fetchThreadAppBindings} from '@/apps/fetch_bindings';
import {PostDraft} from '@/components/composer/post_draft';
import {FailedLoad} from '@/components/kit/states/failed_load';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {PostList} from '@/components/post_list/post_list';
import {IntlText} from '@/components/text/intl_text';
import {useBackgroundLoad, useLoad} from '@/hooks/use_load';
import {useText} from '@/i18n/use_text';
import {isDirectChannel} from '@/model/channels/channels';
import {PostListLocations, Posts} from '@/model/posts/constants';
import {findPosts, isOnServer} from '@/model/posts/posts';
import {mergeNavigationOptions, popTopScreen} from '@/navigation/helpers';
import {selectOpenThread} from '@/navigation/open/open_thread';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useSelector, useStore} from '@/store/react';
import {canViewMyChannel} from '@/store/selectors/channels/channel_browsing';
import {getChannel} from '@/store/selectors/channels/channels';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {getAllPosts, getPost, makeGetPostIdsForThread} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getThreadLastViewedAt} from '@/store/selectors/threads';
import {useReadMarks} from './use_read_marks';

/** Sets the title of the top bar, and adds the follow button if collapsed threads are enabled. */
function useTopBarTitle(channelId: string, rootId: string) {
    const text = useText();
    const componentId = useComponentId();
    const hasCollapsedThreads = useSelector(isCollapsedThreadsEnabled);
    const channelName = useSelector(state => getChannel(state, channelId)?.display_name ?? '');
    const isDirect = useSelector(state => {
        const channel = getChannel(state, channelId);
        return channel !== undefined && isDirectChannel(channel);
    });
    // With collapsed threads, the channel name moves from the title to the subtitle. A direct
    // channel gets its own title and no subtitle.
    const ownTitle = text(isDirect ? 'mobile.routes.thread_dm' : 'mobile.routes.thread_crt');
    const title = hasCollapsedThreads ? ownTitle : text('mobile.routes.thread', {channelName});
    const subtitle = hasCollapsedThreads && !isDirect ? text('mobile.routes.thread_crt.in', {channelName}) : '';
    useEffect(() => {
        // Built inside the effect, because a new object among the dependencies would run the
        // effect after every render.
        const follow = {id: 'thread-follow', component: {name: 'ThreadFollow' as const, passProps: {rootId}}};
        mergeNavigationOptions(componentId, {
            topBar: {title, subtitle, rightButtons: hasCollapsedThreads ? [follow] : []},
        });
    }, [componentId, title, subtitle, hasCollapsedThreads, rootId]);
}

/**
 * A post with its replies and a text box. Marks a followed thread as read. The screen closes if the post is removed.
 * Open it with `openThread`, which also stores that the thread is selected.
 */
export function Thread({channelId, rootId}: ScreenProps['Thread']) {
    const {dispatch, getState} = useStore();
    const componentId = useComponentId();
    const userId = useSelector(getCurrentUserId);
    const hasCollapsedThreads = useSelector(isCollapsedThreadsEnabled);
    // React calls the factory once for the mounted screen, so the selector stays the same between
    // renders. Calling it in the body would create a new one each time.
    const [getPostIds] = useState(makeGetPostIdsForThread);
    const postIds = useSelector(state => getPostIds(state, rootId));
    const isInOtherChannel = useSelector(getCurrentChannelId) !== channelId;
    const lastViewedAt = useSelector(state => getThreadLastViewedAt(state, rootId));
    useTopBarTitle(channelId, rootId);
    const {status, error, retry} = useLoad(threadPosts(rootId));
    const [isAtEnd, setIsAtEnd] = useState(true);
    // A ref, since a change needs no new render. `useReadMarks` reads it and also sets it back to
    // false.
    const isAllSeen = useRef(false);
    // `isAtEnd` starts as true, before the list has reported anything. Without the check of the
    // status, a thread would be marked as read before its replies are loaded.
    useReadMarks({channelId, rootId, isAtEnd: status === 'ready' && isAtEnd, isAllSeen});

    const ofThread = {key: `app bindings of thread ${rootId}`, run: fetchThreadAppBindings(userId, channelId)};
    useBackgroundLoad(isInOtherChannel ? ofThread : undefined);
    // Does nothing on opening. The cleanup removes the bindings when the screen closes, or when
    // the channel of the thread becomes the current one.
    useEffect(
        () => (isInOtherChannel ? () => dispatch(clearThreadAppBindings()) : undefined),
        [dispatch, isInOtherChannel],
    );
    useEffect(() => () => dispatch(selectOpenThread()), [dispatch]);

    const hasPosts = postIds.length > 0;
    const [hadPosts, setHadPosts] = useState(hasPosts);
    // Sets state while rendering, which React allows if a condition ends it: the next pass finds
    // `hadPosts` true. It is never set back.
    if (hasPosts && !hadPosts) {
        setHadPosts(true);
    }
    // Tells a removed thread from one that is still loading. With 0 posts at first, this is false;
    // after 3 posts have arrived and the count falls to 0 again, it is true.
    const isRemoved = hadPosts && !hasPosts;
    // A root post marked as deleted can still be in the store. Then the screen stays open, as only
    // `isRemoved` closes it.
    const isDeleted = useSelector(state => getPost(state, rootId)?.state === Posts.POST_DELETED) || isRemoved;
    useEffect(() => {
        // The thread still exists if the user has lost the channel, or if a restart of the app has emptied the store.
        const hasChannel = canViewMyChannel(getState(), channelId);
        return isDeleted && hasChannel ? () => dispatch(rescueReplies(channelId, rootId)) : undefined;
    }, [dispatch, getState, isDeleted, channelId, rootId]);
    useEffect(() => {
        if (isRemoved) {
            popTopScreen(componentId);
        }
    }, [isRemoved, componentId]);

    const lacksReplies = useSelector(state => {
        const stored = findPosts(getAllPosts(state), postIds).filter(isOnServer);
        // The root counts as a stored post, so equal numbers mean a gap. With a `reply_count` of
        // 3, the root and 2 replies make 3, and one is missing; the root and 3 replies make 4, and
        // none is. Posts that fail `isOnServer` don't count.
        return stored.length <= (getPost(state, rootId)?.reply_count ?? 0);
    });
    // The error page is for a thread with nothing to show. If posts are stored, a failed load
    // leaves them visible and adds the banner below.
    if (!hasPosts) {
        return status === 'failed' ? <FailedLoad error={error} onRetry={retry} /> : <LoadingSpinner />;
    }
    // The server no longer returns the replies to a deleted post.
    const hasMissingReplies = !isDeleted && lacksReplies;
    return (
        <div style={{display: 'contents'}} data-testid="thread.screen">
            <PostList
                postIds={postIds}
                lastViewedAt={lastViewedAt}
                indicateNewMessages={hasCollapsedThreads}
                location={PostListLocations.THREAD}
                rootId={rootId}
                onMoved={place => {
                    setIsAtEnd(place.isAtEnd);
                    // Stays true when the user scrolls away again, because seen replies remain
                    // seen.
                    isAllSeen.current ||= place.isAtEnd && place.isLineSeen;
                }}
                footer={hasMissingReplies && status === 'loading' && <LoadingSpinner size="small" />}
                testID="thread.post_list"
            />
            {hasMissingReplies && status === 'failed' && (
                <button type="button" className="banner" onClick={retry} data-testid="thread.retry">
                    <IntlText id="mobile.retry_message" className="two-lines" />
                </button>
            )}
            <PostDraft key={rootId} channelId={channelId} rootId={rootId} testID="thread.post_draft" />
        </div>
    );
}
