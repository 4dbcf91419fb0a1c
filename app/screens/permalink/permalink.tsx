/*
 * Renders a linked post among its neighbours as a card, with a button that jumps to the post's
 * thread or channel. Posts that the store already holds can appear on the first render, while
 * `loadLinkedPost` runs through `useLoad`. The outcome of that load steers the rest: `reached`
 * shows the list, `hidden` an empty state, and `declined` dismisses the card. The exported
 * component uses the post id as its key, so another link mounts a new `LinkedPost` and none of the
 * state chosen at mount carries over.
 */
import {type ReactNode, useCallback, useEffect, useState} from 'react';
import {handleSelectChannel} from '@/actions/channels/switch_channel';
import {closePermalink} from '@/actions/links/permalink';
import {loadLinkedPost, POSTS_BESIDE} from '@/actions/posts/loading/load_linked_post';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Button} from '@/components/kit/buttons/button';
import {IconButton} from '@/components/kit/buttons/icon_button';
import {EmptyState} from '@/components/kit/states/empty_state';
import {Skeleton} from '@/components/kit/states/skeleton';
import {PostList} from '@/components/post_list/post_list';
import {PostListRetry} from '@/components/post_list/post_list_retry';
import {useLoad} from '@/hooks/use_load';
import {useText} from '@/i18n/use_text';
import {isArchivedChannel} from '@/model/channels/channels';
import {AppEventEmitter, goToThread} from '@/model/events';
import {PostListLocations} from '@/model/posts/constants';
import type {PostRecord} from '@/model/posts/types';
import {dismissAllModalsAndPopToRoot, dismissModal} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector, useStore} from '@/store/react';
import {getChannel} from '@/store/selectors/channels/channels';
import {
    getPost,
    isReadInThread,
    makeGetPostIdsAroundPost,
    makeGetPostIdsForThreadWithLimit,
} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';
import styles from './permalink.module.css';

/**
 * Kept at module level so that the selectors receive the same object on each call.
 */
const NEIGHBOUR_COUNTS = {postsBeforeCount: POSTS_BESIDE, postsAfterCount: POSTS_BESIDE};

/**
 * Creates a separate pair of selectors for each caller. The returned function gives null as long
 * as the post isn't in the store.
 */
const makeGetNeighbours = () => {
    const [inThread, inChannel] = [makeGetPostIdsForThreadWithLimit(), makeGetPostIdsAroundPost()];
    return (state: GlobalState, post: PostRecord | undefined, isThreadPost: boolean): string[] | null => {
        if (!post) {
            return null;
        }
        // A reply names its thread by `root_id`, while a root post has none and stands for the
        // thread with its own id. The two selectors take their ids in a different order: thread
        // before post, but post before channel.
        return isThreadPost
            ? inThread(state, post.root_id || post.id, post.id, NEIGHBOUR_COUNTS)
            : inChannel(state, post.id, post.channel_id, NEIGHBOUR_COUNTS);
    };
};

/** Closes all screens and opens the thread of the post, or its channel at the newest message. */
function useJump(post: PostRecord | undefined, isThreadPost: boolean) {
    // The steps must run in this order: the modals close first, then the channel is selected, and
    // only then is the thread opened or the list scrolled, so that both act on the new channel.
    // Without a post the callback does nothing.
    const dispatch = useDispatch();
    return useCallback(async () => {
        if (post) {
            await dismissAllModalsAndPopToRoot();
            await dispatch(handleSelectChannel(post.channel_id, {opensThread: isThreadPost}));
            if (isThreadPost) {
                goToThread(post);
            } else {
                // The channel may have been open already, scrolled to older posts.
                AppEventEmitter.emit('scroll-to-bottom', PostListLocations.CHANNEL);
            }
        }
    }, [dispatch, post, isThreadPost]);
}

function LinkedPost({focusedPostId, teamName}: ScreenProps['Permalink']) {
    const text = useText();
    const {dispatch, getState} = useStore();
    const componentId = useComponentId();
    // React calls the factory once per mounted card. Calling it in the render body would create
    // new selectors each time, and they could reuse nothing from the previous render.
    const [getNeighbours] = useState(makeGetNeighbours);
    const post = useSelector(state => getPost(state, focusedPostId));
    const isThreadPost = useSelector(state => isReadInThread(state, post));
    // Null, for a post that isn't stored, becomes undefined, which counts as zero neighbours
    // below.
    const postIds = useSelector(state => getNeighbours(state, post, isThreadPost)) ?? undefined;
    const channel = useSelector(state => getChannel(state, post?.channel_id ?? ''));
    // Stored posts are shown at once, and loaded again in the background: some may have been deleted or edited.
    const [isStored] = useState((postIds?.length ?? 0) >= POSTS_BESIDE);
    const link = {key: `linked post ${focusedPostId}`, run: loadLinkedPost(focusedPostId, teamName)};
    // While no data has arrived, the outcome counts as `reached`. That lets stored posts show
    // during the load, and also after it has failed.
    const {status, data: outcome = 'reached', error, retry} = useLoad(link);
    // Without enough stored posts, the list has to wait for the status `ready`. An outcome of
    // `hidden` or `declined` takes the list and the jump button away even if posts were stored.
    const isReached = (isStored || status === 'ready') && outcome === 'reached';
    const jump = useJump(post, isThreadPost);
    useEffect(() => {
        if (outcome === 'declined') {
            dismissModal({componentId});
        }
    }, [outcome, componentId]);
    // The focused post is read from the store when the cleanup runs, since a value captured during
    // rendering would miss a link opened later.
    useEffect(
        () => () => {
            // Another link may have been opened in place of this one, or during its exit animation.
            if (getState().entities.posts.currentFocusedPostId === focusedPostId) {
                dispatch(closePermalink());
            }
        },
        [dispatch, getState, focusedPostId],
    );

    const title = (): ReactNode => {
        if (outcome === 'hidden') {
            return text('permalink.error.link_not_found');
        }
        return isThreadPost ? (
            <>
                {text('mobile.routes.thread_crt')}{' '}
                <small>{text('mobile.routes.thread_crt.in', {channelName: channel?.display_name ?? ''})}</small>
            </>
        ) : (
            channel?.display_name
        );
    };
    const body = () => {
        // A failed load replaces the body only if there is nothing to show. With stored posts, the
        // list stays and the error isn't displayed.
        if (status === 'failed' && !isStored) {
            return <PostListRetry error={error} retry={retry} />;
        }
        if (outcome === 'hidden') {
            return <EmptyState title={text('permalink.error.access')} />;
        }
        return isReached ? (
            <PostList
                postIds={postIds}
                highlightPostId={focusedPostId}
                highlightPinnedOrFlagged={false}
                shouldRenderReplyButton={false}
                location={PostListLocations.PERMALINK}
                testID="permalink.post_list"
            />
        ) : (
            <Skeleton shape="post" />
        );
    };
    return (
        <article className={styles.card} data-testid="permalink.screen">
            <header className={styles.bar}>
                <IconButton
                    icon="close"
                    label={text('mobile.post.cancel')}
                    onPress={() => dismissModal({componentId})}
                />
                <h1 className={styles.title}>
                    {channel && isArchivedChannel(channel) && (
                        <OrvicIcon name="archive-outline" className="icon-small" />
                    )}
                    <span className="line">{title()}</span>
                </h1>
            </header>
            <div className={styles.body}>{body()}</div>
            {isReached && (
                <Button kind="primary" className={styles.jump} onPress={jump} testID="permalink.search.jump">
                    {text('mobile.search.jump')}
                </Button>
            )}
        </article>
    );
}

/**
 * Shows a linked post and the posts around it, above the current screen. Joins the team and the channel of the post if
 * necessary, a private channel only after a question.
 */
export const Permalink = (props: ScreenProps['Permalink']) => <LinkedPost key={props.focusedPostId} {...props} />;
