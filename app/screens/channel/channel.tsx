/*
 * Composes the main screen and starts the loads behind it. The team's load comes first: until it
 * yields an open team and a channel, the channel id is empty, and the loads for app bindings and
 * channel stats wait. The same load is handed to the post list, which shows its error while there
 * is no channel. Small hooks and components without output handle app events, deep links and the
 * covered state beside the visible parts.
 */
import {useEffect, useState} from 'react';
import {channelStats} from '@/actions/channels/channel_stats';
import {setChannelCovered} from '@/actions/channels/mark_channel_read';
import {tell} from '@/alerts/alerts';
import {appBindings} from '@/apps/fetch_bindings';
import {ChannelLoader} from '@/components/channels/channel_loader';
import {PostDraft} from '@/components/composer/post_draft';
import {GlobalThreadsView} from '@/components/global_threads/global_threads_view';
import {AnnouncementBanner} from '@/components/indicator_bars/announcement_banner';
import {NetworkIndicator} from '@/components/indicator_bars/network_indicator';
import {RetryBar} from '@/components/indicator_bars/retry_bar';
import {useBackgroundLoad, useLoadState} from '@/hooks/use_load';
import {useServerRequirements} from '@/hooks/use_server_requirements';
import {useText} from '@/i18n/use_text';
import {AppEventEmitter} from '@/model/events';
import {announce} from '@/navigation/announcer';
import {openThread} from '@/navigation/open/open_thread';
import {useIsOnTop} from '@/navigation/screen_context';
import {PERF_MARKERS, PerfMarkerRecorder} from '@/performance_markers';
import {useDispatch, useSelector} from '@/store/react';
import {appsEnabled} from '@/store/selectors/apps';
import {getCurrentChannelId, getCurrentUserId} from '@/store/selectors/current';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import {getOpeningName} from '@/store/selectors/views';
import {CallBars} from './call_bars';
import styles from './channel.module.css';
import {ChannelNavBar} from './channel_nav_bar';
import {ChannelPostListContainer} from './channel_post_list_container';
import {InteractiveDialogController} from './interactive_dialog_controller';
import {useDeepLink} from './use_deep_link';
import {useExitConfirmation} from './use_exit_confirmation';
import {getOpenTeamId, useTeamLoad} from './use_team_load';

/** Handles events that can arrive on any screen. */
function useAppEvents(): void {
    const dispatch = useDispatch();
    const text = useText();
    // The arrow returns the result of `on`, which React calls as the cleanup before it subscribes
    // again with a new `text`.
    useEffect(() => AppEventEmitter.on('post_failed', () => announce(text('mobile.post.failed_title'))), [text]);
    // A reply opens the thread of its root post, and a root post, whose `root_id` is empty, opens
    // its own: id 'b' with root 'a' opens 'a', and id 'a' with root '' also opens 'a'.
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

/**
 * Keeps posts unread that arrive while something covers this screen. A component of its own, so that menus open without
 * drawing this screen again.
 */
function CoverReporter(): null {
    const dispatch = useDispatch();
    const isOnTop = useIsOnTop();
    // Runs on mounting too, so the store learns the first state and not just later changes.
    useEffect(() => {
        dispatch(setChannelCovered(!isOnTop));
    }, [dispatch, isOnTop]);
    return null;
}

/**
 * The main screen: the current channel with its posts and the text box, or the list of followed threads. It stays open
 * below all others, so it also handles events that can arrive on any screen, and checks the server's version and terms
 * of service.
 */
export function Channel() {
    const teamLoad = useTeamLoad();
    useBackgroundLoad(teamLoad);
    // Empty while no team is open, even if the store already has a current channel. The code below
    // takes an empty id as "nothing to load yet".
    const channelId = useSelector(state => (getOpenTeamId(state) ? getCurrentChannelId(state) : ''));
    const {status} = useLoadState(teamLoad);
    // Ready with an open channel, or without one when the team's load has finished, as for a guest
    // who has no channels. With neither a channel nor a load it is false, whatever the status
    // says.
    useDeepLink(channelId !== '' || (teamLoad !== undefined && status === 'ready'));
    const isGlobalThreads = useSelector(state => isCollapsedThreadsEnabled(state) && getViewingGlobalThreads(state));
    // The initializer runs during the first render, before the children are drawn, so the marker
    // covers their work as well. If there is no channel yet at that point, no marker is started
    // later.
    useState(() => {
        if (channelId) {
            PerfMarkerRecorder.start([PERF_MARKERS.CHANNEL_RENDER], Date.now(), ['Initial Channel Render']);
        }
    });
    useServerRequirements();
    useAppEvents();
    const userId = useSelector(getCurrentUserId);
    const hasApps = useSelector(appsEnabled);
    // Hooks can't be called conditionally, so undefined stands for no load.
    useBackgroundLoad(channelId && hasApps ? appBindings(userId, channelId) : undefined);
    useBackgroundLoad(channelId ? channelStats(channelId) : undefined);
    useExitConfirmation();
    const isOpening = useSelector(getOpeningName) !== '';

    // The list is drawn even with an empty id, as it then shows the state of the team's load. The
    // key gives each channel a fresh text box, so that component state doesn't carry over from the
    // previous one.
    const renderChannel = () =>
        isOpening ? (
            <ChannelLoader />
        ) : (
            <>
                <ChannelPostListContainer channelId={channelId} teamLoad={teamLoad} />
                {channelId && <PostDraft key={channelId} channelId={channelId} testID="channel.post_draft" />}
            </>
        );
    // The threads view goes before the opening state: while it is shown, a channel that is being
    // opened doesn't replace it with the loader.
    return (
        <>
            <ChannelNavBar isGlobalThreads={isGlobalThreads} />
            <div className={styles.bars}>
                <NetworkIndicator />
                {!isGlobalThreads && <RetryBar />}
                <AnnouncementBanner />
            </div>
            <CallBars />
            {isGlobalThreads ? <GlobalThreadsView /> : renderChannel()}
            <InteractiveDialogController />
            <CoverReporter />
        </>
    );
}
