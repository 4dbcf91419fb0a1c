import {dismissKeyboard, isComposing} from '@platform/keyboard';
import {
    type FocusEvent,
    type KeyboardEvent,
    type UIEvent,
    useCallback,
    useEffect,
    useLayoutEffect,
    useRef,
    useState,
} from 'react';
import type {Load} from '@/actions/loads';
import {getTeams} from '@/actions/teams/load_teams';
import {useBackgroundLoad} from '@/hooks/use_load';
import {useText} from '@/i18n/use_text';
import {AppEventEmitter} from '@/model/events';
import {focusPane} from '@/navigation/panes';
import {Navigation} from '@/navigation/service';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentUserId} from '@/store/selectors/current';
import type {ListedChannel} from '@/store/selectors/sidebar/channel_row';
import {getMyTeamsCount} from '@/store/selectors/teams';
import {concatStyles} from '@/styles/class_names';
import {ChannelsPage} from './channels_page';
import styles from './main_sidebar.module.css';
import {selectChannel} from './select_channel';
import {TeamsPage} from './teams_page';

const teams: Load = {key: 'teams', run: getTeams()};

/** The two pages of the sidebar, between which the user swipes. Without teams, there is only the page of channels. */
function usePages(hasTeams: boolean) {
    const pages = useRef<HTMLDivElement>(null);
    const [isAtTeams, setAtTeams] = useState(false);
    const resetPage = useCallback((behavior?: ScrollBehavior) => {
        pages.current?.scrollTo({left: pages.current.scrollWidth, behavior});
    }, []);
    // The focus follows to the other page, as the one that it was on becomes inert.
    useLayoutEffect(() => {
        if (pages.current?.contains(document.activeElement)) {
            const page = pages.current.children[isAtTeams ? 0 : pages.current.children.length - 1];
            (page as HTMLElement).focus({preventScroll: true});
        }
    }, [isAtTeams]);
    return {
        pages,
        isAtTeams,
        resetPage,
        showTeamsPage: () => pages.current?.scrollTo({left: 0, behavior: 'smooth'}),
        onScroll: ({currentTarget}: UIEvent) =>
            setAtTeams(hasTeams && currentTarget.scrollLeft < currentTarget.clientWidth / 2),
    };
}

/**
 * The sidebar, either in a drawer or beside the channel. `ChannelsPage` lists the channels or the results of a search.
 * A user with several teams can swipe to `TeamsPage`, to its left.
 */
export function MainSidebar() {
    const text = useText();
    const dispatch = useDispatch();
    const hasUser = useSelector(getCurrentUserId) !== '';
    const hasTeams = useSelector(getMyTeamsCount) > 1;
    const {pages, isAtTeams, resetPage, showTeamsPage, onScroll} = usePages(hasTeams);
    const [term, setTerm] = useState<string>();
    /** Whether the user can swipe to the teams. */
    const showTeams = hasTeams && term === undefined;

    // biome-ignore lint/correctness/useExhaustiveDependencies: the page with the teams moves the one with the channels
    useLayoutEffect(() => resetPage(), [resetPage, hasTeams, hasUser]);

    const cancelSearch = useCallback(() => setTerm(undefined), []);
    const resetDrawer = useCallback(() => {
        cancelSearch();
        resetPage();
        // The permanent sidebar also closes when the window gets narrower, perhaps while the user is writing a message.
        if (pages.current?.contains(document.activeElement)) {
            dismissKeyboard();
        }
    }, [cancelSearch, pages, resetPage]);

    useBackgroundLoad(teams);
    useEffect(() => AppEventEmitter.on('CLOSE_MAIN_SIDEBAR', () => resetPage('smooth')), [resetPage]);
    useEffect(() => AppEventEmitter.on('MAIN_SIDEBAR_DID_CLOSE', resetDrawer), [resetDrawer]);

    const select = useCallback(
        (channelId: string, channel?: ListedChannel) => {
            dispatch(selectChannel(channelId, channel));
            cancelSearch();
        },
        [cancelSearch, dispatch],
    );

    /**
     * Ends the search when the focus leaves the docked sidebar. A drawer closes then, which also ends the search. From a
     * dialog, such as the lock of a managed device, the focus returns.
     */
    const endSearch = ({currentTarget, relatedTarget}: FocusEvent) => {
        const isInside = currentTarget.parentElement?.contains(relatedTarget);
        if (relatedTarget && !isInside && !relatedTarget.closest('dialog')) {
            cancelSearch();
        }
    };
    const handleEscape = (event: KeyboardEvent) => {
        const isEscape = event.key === 'Escape' && !isComposing(event.nativeEvent);
        if (isEscape && term !== undefined && Navigation.getState().dockedMenu) {
            event.preventDefault();
            focusPane('previous');
        }
    };

    if (!hasUser) {
        return null;
    }
    return (
        <nav
            className={`on-sidebar ${styles.sidebar}`}
            aria-label={text('navbar.channel_drawer.button')}
            onKeyDown={handleEscape}
            onBlur={endSearch}
        >
            <div
                ref={pages}
                className={concatStyles(styles.pages, !showTeams && styles.single, isAtTeams && styles.atTeams)}
                onScroll={onScroll}
            >
                {hasTeams && <TeamsPage isShown={isAtTeams} />}
                <ChannelsPage
                    isShown={!isAtTeams}
                    term={term}
                    onSearchStart={() => setTerm(typed => typed ?? '')}
                    onSearch={setTerm}
                    onSearchEnds={cancelSearch}
                    onSelectChannel={select}
                    onShowTeams={hasTeams ? showTeamsPage : undefined}
                />
            </div>
            {showTeams && (
                <div className={styles.dots}>
                    {[true, false].map(isTeams => (
                        <span key={String(isTeams)} className="dot" aria-current={isTeams === isAtTeams || undefined} />
                    ))}
                </div>
            )}
        </nav>
    );
}
