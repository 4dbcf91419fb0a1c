/*
 * Builds the screens for saved posts, recent mentions and pinned posts from one component and a
 * set of settings for each. A `load` fetches the posts and `getPostIds` reads their IDs from the
 * store, so the list follows the store and not the answer of the load. The first load decides
 * between skeleton, error and list. Loads after a later connection run the same action in the
 * background and leave that status alone.
 */
import {useEffect, useState} from 'react';
import type {Load} from '@/actions/loads';
import {getFlaggedPosts, getPinnedPosts} from '@/actions/search/saved_and_pinned';
import {clearSearch, getRecentMentions} from '@/actions/search/search_posts';
import {withRetry} from '@/actions/server_call';
import {untilAnswered} from '@/actions/until_answered';
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {FailedLoad} from '@/components/kit/states/failed_load';
import {Skeleton} from '@/components/kit/states/skeleton';
import {ResultList} from '@/components/result_list/result_list';
import {ResultsEmptyState} from '@/components/result_list/results_empty_state';
import type {ResultLook} from '@/components/result_list/search_result_post';
import {useLoad} from '@/hooks/use_load';
import type {MessageId} from '@/i18n/messages';
import {dismissModal} from '@/navigation/helpers';
import {useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector} from '@/store/react';
import {makePreparePostIdsForSearchPosts} from '@/store/selectors/posts/search_results';
import type {GlobalState} from '@/store/state';

interface Props {
    load: Load;
    getPostIds: (state: GlobalState) => string[];
    look: ResultLook;
    empty: {icon: GlyphName; title: MessageId; description: MessageId};
    testID: string;
}

/**
 * One shared array, so that a selector without posts returns the same value each time. A new one
 * on each call would look like a change.
 */
const NO_POSTS: string[] = [];

/** Loads the list again after each later connection, because the app may have missed changes. */
function useReloadAfterConnect({key, run}: Load): void {
    const dispatch = useDispatch();
    const connectedAt = useSelector(state => state.websocket.lastConnectAt);
    // The initial value is kept for as long as the screen is open, so it marks the connection that
    // the first load belongs to.
    const [openedAt] = useState(connectedAt);
    // biome-ignore lint/correctness/useExhaustiveDependencies: the key tells loads apart
    useEffect(() => {
        // If the screen opened with a connection at 1000, the first run finds 1000 and does
        // nothing, as `useLoad` already loads. A connection at 5000 differs and starts a reload.
        let isNeeded = connectedAt !== openedAt;
        const policy = untilAnswered(() => isNeeded);
        if (isNeeded) {
            dispatch(withRetry(run, policy));
        }
        return () => {
            // The policy reads this variable through its function, so the change reaches a reload
            // that is already under way. It happens when the screen closes, the key changes or a
            // newer connection starts its own reload.
            isNeeded = false;
        };
    }, [dispatch, connectedAt, openedAt, key]);
}

/** A list of posts that is loaded again each time its screen is opened. */
function ListedPosts({load, getPostIds, look, empty, testID}: Props) {
    const dispatch = useDispatch();
    const componentId = useComponentId();
    // React calls the factory once, so each open list has a selector of its own that lasts across
    // renders.
    const [prepare] = useState(makePreparePostIdsForSearchPosts);
    const postIds = useSelector(state => prepare(state, getPostIds(state)));
    // Declared ahead of `useLoad`, because effects run in the order of their hooks: the clearing
    // has to come before the load, not wipe out what it brings.
    useEffect(() => dispatch(clearSearch()), [dispatch]);
    const {status, error, retry} = useLoad(load);
    useReloadAfterConnect(load);
    useTopBarButtons(button => {
        if (button === 'close-settings') {
            dismissModal({componentId});
        }
    });

    // The status is checked before the IDs, so the empty state cannot flash up while the list is
    // still loading.
    if (status === 'failed') {
        return <FailedLoad error={error} onRetry={retry} />;
    }
    if (status === 'loading') {
        return <Skeleton shape="post" />;
    }
    return postIds.length > 0 ? (
        <ResultList postIds={postIds} look={look} testID={testID} />
    ) : (
        <ResultsEmptyState {...empty} />
    );
}

const saved: Props = {
    load: {key: 'saved posts', run: getFlaggedPosts()},
    getPostIds: state => state.entities.search.flagged,
    look: {highlightPinnedOrFlagged: false, skipFlaggedHeader: true, skipPinnedHeader: true},
    empty: {
        icon: 'bookmark-outline',
        title: 'mobile.flagged_posts.empty_title',
        description: 'mobile.flagged_posts.empty_description',
    },
    testID: 'saved_messages.screen',
};

/**
 * The two omitted settings depend on the channel, so `PinnedPosts` adds them.
 */
const pinned: Omit<Props, 'load' | 'getPostIds'> = {
    look: {showsChannel: false, skipPinnedHeader: true},
    empty: {
        icon: 'pin-outline',
        title: 'mobile.pinned_posts.empty_title',
        description: 'mobile.pinned_posts.empty_description',
    },
    testID: 'pinned_messages.screen',
};

const mentions: Props = {
    load: {key: 'recent mentions', run: getRecentMentions()},
    getPostIds: state => state.entities.search.results,
    look: {skipPinnedHeader: true},
    empty: {
        icon: 'at',
        title: 'mobile.recent_mentions.empty_title',
        description: 'mobile.recent_mentions.empty_description',
    },
    testID: 'recent_mentions.screen',
};

/* Opening one of these lists loads it again, and clears the results of a search. */

export const SavedPosts = () => <ListedPosts {...saved} />;

export const RecentMentions = () => <ListedPosts {...mentions} />;

export function PinnedPosts({currentChannelId}: ScreenProps['PinnedPosts']) {
    // This object is new on each render, so loads are told apart by the key. It contains the
    // channel, which makes another channel another load.
    const load = {key: `pinned posts of ${currentChannelId}`, run: getPinnedPosts(currentChannelId)};
    // A channel without an entry in the store counts as one without pinned posts.
    const getPostIds = (state: GlobalState) => state.entities.search.pinned[currentChannelId] ?? NO_POSTS;
    return <ListedPosts {...pinned} load={load} getPostIds={getPostIds} />;
}
