import {isOnline as isDeviceOnline, onNetworkChange} from '@platform/network';
import {useEffect, useRef, useSyncExternalStore} from 'react';
import {loadPostsIfNecessaryWithRetry} from '@/actions/posts/loading/load_channel_posts';
import {increasePostVisibility} from '@/actions/posts/loading/load_older_posts';
import {ChannelIntro} from '@/components/channel_intro/channel_intro';
import {ChannelLoader} from '@/components/channels/channel_loader';
import {FailedNetworkAction} from '@/components/kit/states/failed_network_action';
import {LoadMorePostsRow} from '@/components/post_list/load_more_posts_row';
import {PostList} from '@/components/post_list/post_list';
import {useText} from '@/i18n/use_text';
import {PostListLocations} from '@/model/posts/constants';
import {useSelector, useStore} from '@/store/react';
import {getPostIdsInCurrentChannel} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';
import {sameFields} from '@/utils/records';

/** A device with a network is not to blame for missing messages. */
function FailedChannel({onRetry}: {onRetry: () => void}) {
    const text = useText();
    const isOnline = useSyncExternalStore(onNetworkChange, isDeviceOnline);
    return isOnline ? (
        <FailedNetworkAction
            onRetry={onRetry}
            errorTitle={text('mobile.failed_network_action.teams_title')}
            errorMessage={text('mobile.failed_network_action.messages_description')}
        />
    ) : (
        <FailedNetworkAction onRetry={onRetry} />
    );
}

interface Props {
    /** Empty until it is known. What stands there until then goes on when it is. */
    channelId: string;
    loadChannel: () => void;
}

/** The posts of the current channel, and what stands above the oldest one. */
export function ChannelPostListContainer({channelId, loadChannel}: Props) {
    const {dispatch} = useStore();
    const postIds = useSelector(getPostIdsInCurrentChannel) ?? undefined;
    const {lastViewedAt, mayHaveOlder, hasFailed} = useSelector(
        ({views: {channel}}: GlobalState) => ({
            lastViewedAt: channel.lastChannelViewTime[channelId],
            mayHaveOlder: channel.loadMorePostsVisible,
            hasFailed: channel.retryFailed,
        }),
        sameFields,
    );
    const isEmpty = !postIds?.length;

    /** The channel whose older posts could not be had. The next try is the user's, or follows a refresh that worked. */
    const failedIn = useRef('');
    const loadOlder = async () => {
        const {data: goesOn} = await dispatch(increasePostVisibility(channelId, postIds?.at(-1)));
        failedIn.current = goesOn ? '' : channelId;
    };
    useEffect(() => {
        if (!hasFailed) {
            failedIn.current = '';
        }
    }, [hasFailed]);

    if (!channelId || (isEmpty && mayHaveOlder && !hasFailed)) {
        return <ChannelLoader channelIsLoading retryLoad={channelId ? undefined : loadChannel} />;
    }
    if (isEmpty && hasFailed) {
        return <FailedChannel onRetry={() => dispatch(loadPostsIfNecessaryWithRetry(channelId))} />;
    }
    return (
        <PostList
            channelId={channelId}
            postIds={postIds}
            lastViewedAt={lastViewedAt}
            indicateNewMessages
            showMoreMessagesButton
            onLoadMoreUp={() => mayHaveOlder && failedIn.current !== channelId && loadOlder()}
            footer={
                mayHaveOlder ? (
                    <LoadMorePostsRow channelId={channelId} loadMore={loadOlder} />
                ) : (
                    <ChannelIntro channelId={channelId} emptyChannel={isEmpty} />
                )
            }
            location={PostListLocations.CHANNEL}
            testID="channel.post_list"
        />
    );
}
