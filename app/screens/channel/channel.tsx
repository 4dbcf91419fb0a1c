import {useEffect, useState} from 'react';
import {getChannelStats} from '@/actions/channels/channel_stats';
import {tell} from '@/alerts/alerts';
import {PostDraft} from '@/components/composer/post_draft';
import {GlobalThreadsView} from '@/components/global_threads/global_threads_view';
import {AnnouncementBanner} from '@/components/indicator_bars/announcement_banner';
import {NetworkIndicator} from '@/components/indicator_bars/network_indicator';
import {RetryBar} from '@/components/indicator_bars/retry_bar';
import {FailedNetworkAction} from '@/components/kit/states/failed_network_action';
import {useServerConditions} from '@/hooks/use_server_conditions';
import {useText} from '@/i18n/use_text';
import {AppEventEmitter} from '@/model/events';
import {openThread} from '@/navigation/open/open_thread';
import type {ScreenProps} from '@/navigation/screens';
import {PERF_MARKERS, PerfMarkerRecorder} from '@/performance_markers';
import {useDispatch, useSelector} from '@/store/react';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getCurrentTeam} from '@/store/selectors/teams';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import {CallBars} from './call_bars';
import styles from './channel.module.css';
import {ChannelNavBar} from './channel_nav_bar';
import {ChannelPostListContainer} from './channel_post_list_container';
import {InteractiveDialogController} from './interactive_dialog_controller';
import {useLeaving} from './use_leaving';
import {useTeamChannels} from './use_team_channels';

/** Answers what concerns the user wherever they are in the app. */
function useAppEvents(): void {
    const dispatch = useDispatch();
    useEffect(
        () =>
            AppEventEmitter.on('goToThread', ({id, root_id, channel_id}) =>
                dispatch(openThread(root_id || id, channel_id)),
            ),
        [dispatch],
    );
    useEffect(
        () =>
            AppEventEmitter.on('removed_from_channel', channelName =>
                tell({title: 'mobile.user_removed.title', text: 'mobile.user_removed.message', values: {channelName}}),
            ),
        [],
    );
}

/** Counts who is in the channel, once its messages stand there. */
function useChannelStats(channelId: string): void {
    const dispatch = useDispatch();
    useEffect(() => {
        const frame = channelId ? requestAnimationFrame(() => dispatch(getChannelStats(channelId))) : 0;
        return () => cancelAnimationFrame(frame);
    }, [dispatch, channelId]);
}

/** The first screen of a signed-in user: a channel, or the threads that the user follows. */
export function Channel({disableTermsModal}: ScreenProps['Channel']) {
    const text = useText();
    const {channelId, hasFailed, load} = useTeamChannels();
    const teamName = useSelector(state => getCurrentTeam(state)?.display_name);
    const isGlobalThreads = useSelector(state => isCollapsedThreadsEnabled(state) && getViewingGlobalThreads(state));
    useState(() => {
        if (channelId) {
            PerfMarkerRecorder.start([PERF_MARKERS.CHANNEL_RENDER], Date.now(), ['Initial Channel Render']);
        }
    });
    useServerConditions(disableTermsModal);
    useAppEvents();
    useChannelStats(channelId);
    useLeaving();

    const drawContent = () => {
        if (isGlobalThreads) {
            return <GlobalThreadsView />;
        }
        return hasFailed && !channelId ? (
            <FailedNetworkAction
                onRetry={load}
                errorTitle={text('mobile.failed_network_action.teams_title')}
                errorMessage={text('mobile.failed_network_action.teams_channel_description', {teamName})}
            />
        ) : (
            <>
                <ChannelPostListContainer channelId={channelId} loadChannel={load} />
                {channelId && <PostDraft channelId={channelId} testID="channel.post_draft" />}
            </>
        );
    };
    return (
        <>
            <ChannelNavBar isGlobalThreads={isGlobalThreads} />
            <div className={styles.bars}>
                <NetworkIndicator />
                {!isGlobalThreads && <RetryBar />}
                <AnnouncementBanner />
            </div>
            <CallBars />
            {drawContent()}
            <InteractiveDialogController />
        </>
    );
}
