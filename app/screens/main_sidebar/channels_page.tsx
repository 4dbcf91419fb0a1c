import {useRef} from 'react';
import {SearchBarField} from '@/components/kit/fields/search_bar_field';
import {isSendKey} from '@/components/kit/fields/send_key';
import {useText} from '@/i18n/use_text';
import {useSelector} from '@/store/react';
import {getCurrentTeamId} from '@/store/selectors/current';
import {isCollapsedThreadsEnabled} from '@/store/selectors/settings/preferences';
import type {ListedChannel} from '@/store/selectors/sidebar/channel_row';
import {ChannelSections} from './channel_sections';
import {FilteredList} from './filtered_list';
import styles from './main_sidebar.module.css';
import {SwitchTeamsButton} from './switch_teams_button';
import {ThreadsSidebarEntry} from './threads_entry';

interface Props {
    isShown: boolean;
    /** The search term. Undefined if the user is not searching. */
    term?: string;
    onSearchStart: () => void;
    onSearch: (term: string) => void;
    onSearchEnds: () => void;
    onSelectChannel: (channelId: string, channel?: ListedChannel) => void;
    /** Left out if the user has only one team. */
    onShowTeams?: () => void;
}

/** A search field, and below it the threads and channels of the current team, or the results of the search. */
export function ChannelsPage({
    isShown,
    term,
    onSearchStart,
    onSearch,
    onSearchEnds,
    onSelectChannel,
    onShowTeams,
}: Props) {
    const text = useText();
    const teamId = useSelector(getCurrentTeamId);
    const hasThreads = useSelector(isCollapsedThreadsEnabled);
    const openFirstResult = useRef<() => void>(null);
    return (
        <section
            className={styles.page}
            // Without a name, screen readers would read all channels when it gets the focus.
            aria-label={text('navbar.channel_drawer.button')}
            tabIndex={-1}
            inert={!isShown}
        >
            <header className={styles.top}>
                <SearchBarField
                    className={styles.search}
                    value={term}
                    placeholder={text('mobile.channel_drawer.search')}
                    leftComponent={onShowTeams && <SwitchTeamsButton onShowTeams={onShowTeams} />}
                    // The keyboard also passes the field on the way to the channels, which must stay then.
                    onPress={onSearchStart}
                    onChangeText={onSearch}
                    onKeyDown={event => {
                        // On an on-screen keyboard, Enter only closes that, so that the user sees the results.
                        if (isSendKey(event)) {
                            event.preventDefault();
                            openFirstResult.current?.();
                        }
                    }}
                    onCancelButtonPress={onSearchEnds}
                    testID="main_sidebar.search_bar"
                />
            </header>
            {term === undefined ? (
                <>
                    {teamId && hasThreads && <ThreadsSidebarEntry />}
                    <ChannelSections key={teamId} onSelectChannel={onSelectChannel} />
                </>
            ) : (
                <FilteredList ref={openFirstResult} key={teamId} term={term} onSelectChannel={onSelectChannel} />
            )}
        </section>
    );
}
