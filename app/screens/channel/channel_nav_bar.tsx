import {currentAppState, onAppStateChange} from '@platform/app_state';
import {dismissKeyboard} from '@platform/keyboard';
import {openKeyboardForNextScreen} from '@platform/typed_ahead';
import {useEffect, useRef, useSyncExternalStore} from 'react';
import {setBadgeCountByMentions} from '@/actions/notifications/badge';
import {clearSearch} from '@/actions/search/search_posts';
import {Badge} from '@/components/kit/badge';
import {IconButton} from '@/components/kit/buttons/icon_button';
import {TopBar} from '@/components/kit/top_bar';
import {useLoadState} from '@/hooks/use_load';
import {useText} from '@/i18n/use_text';
import {announce} from '@/navigation/announcer';
import {openMainSideMenu, openSettingsSideMenu, showModal, showSearchModal} from '@/navigation/helpers';
import {useDispatch, useSelector} from '@/store/react';
import {getBadgeCount} from '@/store/selectors/channels/unread_counts';
import {hasPermanentSidebar} from '@/store/selectors/device';
import {getCurrentTeam} from '@/store/selectors/teams';
import {getOpeningName} from '@/store/selectors/views';
import {ChannelTitle} from './channel_title';
import {useAnnouncedName} from './use_announced_name';
import {useTeamLoad} from './use_team_load';

/**
 * Keeps the number on the app's icon up to date while the user can see the app. Otherwise the app isn't connected, and the
 * service worker counts the push messages.
 */
function useAppBadge(): void {
    const dispatch = useDispatch();
    const count = useSelector(getBadgeCount);
    const isActive = useSyncExternalStore(onAppStateChange, currentAppState) === 'active';
    // biome-ignore lint/correctness/useExhaustiveDependencies: the icon shows the count
    useEffect(() => {
        if (isActive) {
            dispatch(setBadgeCountByMentions());
        }
    }, [dispatch, count, isActive]);
}

/** The counts of several channels, teams and threads change one after another at the start, on a slow line for seconds. */
const ANNOUNCE_DELAY_MS = 5000;

/** Lets screen readers read out the number of mentions when it has grown, once the channels are loaded. */
function useAnnouncedMentions(): void {
    const text = useText();
    const isLoading = useLoadState(useTeamLoad()).status === 'loading';
    const count = useSelector(state => Math.max(0, getBadgeCount(state)));
    const lastCount = useRef(0);
    useEffect(() => {
        if (isLoading) {
            return undefined;
        }
        const timer = setTimeout(() => {
            if (count > lastCount.current) {
                announce(text('badge.mentions', {count}));
            }
            lastCount.current = count;
        }, ANNOUNCE_DELAY_MS);
        return () => clearTimeout(timer);
    }, [isLoading, count, text]);
}

function MainSidebarDrawerButton() {
    const text = useText();
    const badgeCount = useSelector(getBadgeCount);
    return (
        <IconButton
            icon="menu-variant"
            label={text('navbar.channel_drawer.button')}
            aria-description={text('navbar.channel_drawer.hint')}
            onPress={openMainSideMenu}
            testID="main_sidebar_drawer.button"
        >
            <Badge count={badgeCount} testID="main_sidebar_drawer.button.badge" />
        </IconButton>
    );
}

function ChannelSearchButton() {
    const text = useText();
    const dispatch = useDispatch();
    const search = () => {
        dismissKeyboard();
        dispatch(clearSearch());
        showSearchModal();
        openKeyboardForNextScreen();
    };
    return (
        <IconButton
            icon="magnify"
            label={text('navbar.search.button')}
            aria-description={text('navbar.search.hint')}
            onPress={search}
            testID="channel.search.button"
        />
    );
}

function SettingsSidebarDrawerButton() {
    const text = useText();
    return (
        <IconButton
            icon="dots-vertical"
            label={text('navbar.more_options.button')}
            aria-description={text('navbar.more_options.hint')}
            onPress={openSettingsSideMenu}
            testID="settings_sidebar_drawer.button"
        />
    );
}

/**
 * The top bar of the main screen: the channel's name, which opens the channel info, or "Threads", and buttons for the
 * side menus and the search.
 */
export function ChannelNavBar({isGlobalThreads}: {isGlobalThreads: boolean}) {
    const text = useText();
    const hasSidebar = useSelector(hasPermanentSidebar);
    const teamName = useSelector(state => getCurrentTeam(state)?.display_name);
    const openingName = useSelector(getOpeningName);
    useAppBadge();
    useAnnouncedMentions();
    // Channels of different teams can have the same name.
    useAnnouncedName(teamName);
    useAnnouncedName(isGlobalThreads ? text('threads') : '');
    const goToChannelInfo = () => {
        dismissKeyboard();
        showModal(
            'ChannelInfo',
            {id: 'mobile.routes.channelInfo'},
            {},
            {topBar: {leftButtons: [{id: 'close-info', icon: 'close', testID: 'close.channel_info.button'}]}},
        );
    };
    return (
        <TopBar
            title={isGlobalThreads ? text('threads') : openingName || <ChannelTitle onPress={goToChannelInfo} />}
            left={!hasSidebar && <MainSidebarDrawerButton />}
            right={
                <>
                    <ChannelSearchButton />
                    <SettingsSidebarDrawerButton />
                </>
            }
            testID="channel.nav_bar"
        />
    );
}
