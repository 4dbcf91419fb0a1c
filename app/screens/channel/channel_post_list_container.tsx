import {useEffect} from 'react';
import {handleListMoved} from '@/actions/channels/mark_channel_read';
import type {Load} from '@/actions/loads';
import {channelPosts} from '@/actions/posts/loading/load_channel_posts';
import {olderPosts} from '@/actions/posts/loading/load_older_posts';
import {ChannelIntro} from '@/components/channel_intro/channel_intro';
import {ChannelLoader} from '@/components/channels/channel_loader';
import {EmptyState} from '@/components/kit/states/empty_state';
import {FailedLoad} from '@/components/kit/states/failed_load';
import {LoadMorePostsRow} from '@/components/post_list/load_more_posts_row';
import {PostList} from '@/components/post_list/post_list';
import {useBackgroundLoad, useLoad} from '@/hooks/use_load';
import {useNextPage} from '@/hooks/use_next_page';
import {useText} from '@/i18n/use_text';
import {PostListLocations} from '@/model/posts/constants';
import {isGuestUser} from '@/model/roles/roles';
import {useDispatch, useSelector} from '@/store/react';
import {getNewMessages} from '@/store/selectors/channels/unread_counts';
import {getCurrentUser} from '@/store/selectors/current';
import {
    getPostIdsInCurrentChannel,
    getRecentPostsChunkInChannel,
    getWrittenPostIdsInChannel,
} from '@/store/selectors/posts/posts';
import {getCurrentTeam} from '@/store/selectors/teams';
import {getDeepLinkUrl} from '@/store/selectors/views';
import {prepareNextScreens} from './prepare_next_screens';

interface MissingPostsProps {
    hasChannel: boolean;
    /** Fetches the posts, or the channels while there is none. */
    load?: Load;
    /** Shown if the load has failed. */
    message: string;
}

/**
 * Shown in place of the posts until they are loaded. A guest may have no channel, all others are in the default one. The
 * placeholder stays mounted when the channel opens, so that it doesn't start again.
 */
function MissingPosts({hasChannel, load, message}: MissingPostsProps) {
    const text = useText();
    const {status, error, retry} = useLoad(load);
    const isGuest = useSelector(state => isGuestUser(getCurrentUser(state)));
    const hasDeepLink = useSelector(getDeepLinkUrl) !== '';
    if (status === 'failed') {
        return <FailedLoad error={error} onRetry={retry} message={message} />;
    }
    return !hasChannel && status === 'ready' && isGuest && !hasDeepLink ? (
        <EmptyState title={text('mobile.select_team.guest_cant_join_team')} />
    ) : (
        // While a linked message is open, nothing loads behind it. The banner's delay begins when it is closed.
        <ChannelLoader key={String(hasDeepLink)} channelIsLoading />
    );
}

interface Props {
    /** The id of the current channel. Empty until the channels of the team are loaded. */
    channelId: string;
    /** The load that fetches the channels. Its error is shown while there is no channel. */
    teamLoad?: Load;
}

/**
 * Loads and lists the posts of the current channel. The oldest one has the channel's introduction above it, or a row
 * that loads older posts.
 */
export function ChannelPostListContainer({channelId, teamLoad}: Props) {
    const text = useText();
    const dispatch = useDispatch();
    const teamName = useSelector(state => getCurrentTeam(state)?.display_name);
    const postIds = useSelector(getPostIdsInCurrentChannel) ?? undefined;
    const lastViewedAt = useSelector(state => getNewMessages(state, channelId).viewedAt);
    const mayHaveOlder = useSelector(
        state => state.views.channel.loadMorePostsVisible && !getRecentPostsChunkInChannel(state, channelId)?.oldest,
    );
    const load = channelId ? channelPosts(channelId) : undefined;
    useBackgroundLoad(load);
    const oldest = postIds?.at(-1);
    const hasPosts = oldest !== undefined;
    useEffect(() => {
        if (hasPosts) {
            prepareNextScreens();
        }
    }, [hasPosts]);
    const writtenIds = useSelector(state => (hasPosts ? undefined : getWrittenPostIdsInChannel(state, channelId)));
    const {loadMore, status, retry} = useNextPage(oldest && mayHaveOlder ? olderPosts(channelId, oldest) : undefined);

    if (!channelId) {
        const message = text('mobile.failed_network_action.teams_channel_description', {teamName});
        return <MissingPosts hasChannel={false} load={teamLoad} message={message} />;
    }
    const missingPosts = !hasPosts && mayHaveOlder && (
        <MissingPosts hasChannel load={load} message={text('mobile.failed_network_action.messages_description')} />
    );
    if (missingPosts && !writtenIds?.length) {
        return missingPosts;
    }
    return (
        <PostList
            key={channelId}
            channelId={channelId}
            postIds={hasPosts ? postIds : writtenIds}
            lastViewedAt={lastViewedAt}
            indicateNewMessages
            showMoreMessagesButton
            onMoved={place => dispatch(handleListMoved(channelId, place))}
            onLoadMoreUp={loadMore}
            footer={
                missingPosts ||
                (mayHaveOlder ? (
                    <LoadMorePostsRow channelId={channelId} loadMore={status === 'failed' ? retry : loadMore} />
                ) : (
                    <ChannelIntro channelId={channelId} emptyChannel={!oldest} />
                ))
            }
            location={PostListLocations.CHANNEL}
            testID="channel.post_list"
        />
    );
}
