import {useEffect, useState} from 'react';
import {threadPosts} from '@/actions/posts/loading/load_posts';
import {selectPost} from '@/actions/posts/select_post';
import {clearThreadAppBindings, fetchThreadAppBindings} from '@/apps/fetch_bindings';
import {PostDraft} from '@/components/composer/post_draft';
import {FailedLoad} from '@/components/kit/states/failed_load';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {PostList} from '@/components/post_list/post_list';
import {IntlText} from '@/components/text/intl_text';
import {useBackgroundLoad, useLoad} from '@/hooks/use_load';
import {useText} from '@/i18n/use_text';
import {isDirectChannel} from '@/model/channels/channels';
import {PostListLocations} from '@/model/posts/constants';
import {mergeNavigationOptions, popTopScreen} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {Navigation} from '@/navigation/service';
import {useDispatch, useSelector} from '@/store/react';
import {getChannel} from '@/store/selectors/channels/channels';
import {getCurrentChannelId, getCurrentUserId, getMyCurrentChannelMembership} from '@/store/selectors/current';
import {getPost, makeGetPostIdsForThread} from '@/store/selectors/posts/posts';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getThreadLastViewedAt} from '@/store/selectors/threads';
import {useReadMarks} from './use_read_marks';

/** The title of the bar: the thread's channel, and with threads apart from channels, whether it is followed. */
function useTitle(channelId: string, rootId: string) {
    const text = useText();
    const componentId = useComponentId();
    const hasOwnList = useSelector(isCollapsedThreadsEnabled);
    const channelName = useSelector(state => getChannel(state, channelId)?.display_name ?? '');
    const isDirect = useSelector(state => {
        const channel = getChannel(state, channelId);
        return channel !== undefined && isDirectChannel(channel);
    });
    const ownTitle = text(isDirect ? 'mobile.routes.thread_dm' : 'mobile.routes.thread_crt');
    const title = hasOwnList ? ownTitle : text('mobile.routes.thread', {channelName});
    const subtitle = hasOwnList && !isDirect ? text('mobile.routes.thread_crt.in', {channelName}) : '';
    useEffect(() => {
        const follow = {id: 'thread-follow', component: {name: 'ThreadFollow' as const, passProps: {rootId}}};
        mergeNavigationOptions(componentId, {topBar: {title, subtitle, rightButtons: hasOwnList ? [follow] : []}});
    }, [componentId, title, subtitle, hasOwnList, rootId]);
}

/** Up to when the user had read what the list shows. It stays while a channel's own mark moves on. */
function useLastViewedAt(rootId: string): number {
    const hasOwnList = useSelector(isCollapsedThreadsEnabled);
    const ofThread = useSelector(state => getThreadLastViewedAt(state, rootId));
    const ofChannel = useSelector(getMyCurrentChannelMembership)?.last_viewed_at ?? 0;
    const [first, setFirst] = useState(ofChannel);
    if (!first && ofChannel) {
        setFirst(ofChannel);
    }
    return hasOwnList ? ofThread : first;
}

/** A message with its replies. */
export function Thread({channelId, rootId}: ScreenProps['Thread']) {
    const dispatch = useDispatch();
    const componentId = useComponentId();
    const userId = useSelector(getCurrentUserId);
    const hasOwnList = useSelector(isCollapsedThreadsEnabled);
    const [getPostIds] = useState(makeGetPostIdsForThread);
    const postIds = useSelector(state => getPostIds(state, rootId));
    const isElsewhere = useSelector(getCurrentChannelId) !== channelId;
    const lastViewedAt = useLastViewedAt(rootId);
    useTitle(channelId, rootId);
    const {status, error, retry} = useLoad(threadPosts(rootId));
    useReadMarks({channelId, rootId, isLoaded: status === 'ready'});

    const ofThread = {key: `app bindings of thread ${rootId}`, run: fetchThreadAppBindings(userId, channelId)};
    useBackgroundLoad(isElsewhere ? ofThread : undefined);
    useEffect(() => (isElsewhere ? () => dispatch(clearThreadAppBindings()) : undefined), [dispatch, isElsewhere]);
    useEffect(
        () => () => {
            // It is still on its way out when a notification has opened another thread in its place.
            if (!Navigation.navigationComponentIdStack.includes(componentId)) {
                dispatch(selectPost(''));
            }
        },
        [dispatch, componentId],
    );

    const hasPosts = postIds.length > 0;
    const [wasThere, setWasThere] = useState(hasPosts);
    if (hasPosts && !wasThere) {
        setWasThere(true);
    }
    const isGone = wasThere && !hasPosts;
    useEffect(() => {
        if (isGone) {
            popTopScreen(componentId);
        }
    }, [isGone, componentId]);

    const replyCount = useSelector(state => getPost(state, rootId)?.reply_count ?? 0);
    if (!hasPosts) {
        return status === 'failed' ? <FailedLoad error={error} onRetry={retry} /> : <LoadingSpinner />;
    }
    const lacksReplies = postIds.length <= replyCount;
    return (
        <>
            <PostList
                postIds={postIds}
                lastViewedAt={lastViewedAt}
                indicateNewMessages={hasOwnList}
                location={PostListLocations.THREAD}
                rootId={rootId}
                footer={lacksReplies && status === 'loading' && <LoadingSpinner size="small" />}
                testID="thread.post_list"
            />
            {lacksReplies && status === 'failed' && (
                <button type="button" className="banner" onClick={retry} data-testid="thread.retry">
                    <IntlText id="mobile.retry_message" className="line" />
                </button>
            )}
            <PostDraft channelId={channelId} rootId={rootId} testID="thread.post_draft" />
        </>
    );
}
