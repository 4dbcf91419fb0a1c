/*
 * Builds the sections of the sidebar from the store and shows them in one scrolling list.
 * `useSections` takes them either from the legacy grouping or from the categories and brings both
 * into the same form. They then pass through `useSteadyRows`, whose rows are what is drawn, and
 * `release` is called when the sidebar closes or is uncovered and when the user asks for the
 * unread channels. The scroll position and the unread ids together decide whether the button that
 * leads back to the top is visible.
 */
import {useEffect, useMemo, useState} from 'react';
import {ChannelItem} from '@/components/channels/channel_item';
import {Skeleton} from '@/components/kit/states/skeleton';
import {CustomList, SECTIONLIST} from '@/components/list/custom_list';
import {keepPlaces} from '@/components/list/steady_rows/keep_places';
import {useSteadyRows} from '@/components/list/steady_rows/use_steady_rows';
import {AppEventEmitter} from '@/model/events';
import {useSelector} from '@/store/react';
import {getCurrentChannelId} from '@/store/selectors/current';
import {hasPermanentSidebar} from '@/store/selectors/device';
import {getSidebarPreferences} from '@/store/selectors/settings/preferences';
import {getCategoriesWithFilteredChannelIds} from '@/store/selectors/sidebar/categories';
import {
    getOrderedChannelIds,
    getSortedFavoriteChannelIds,
    getSortedUnreadChannelIds,
} from '@/store/selectors/sidebar/legacy_sections';
import {shouldShowLegacySidebar} from '@/store/selectors/sidebar/should_show_legacy_sidebar';
import {getViewingGlobalThreads} from '@/store/selectors/threads';
import type {GlobalState} from '@/store/state';
import {sameFields} from '@/utils/records';
import {getChannelPermissions} from './channel_permissions';
import {ChannelSectionHeader} from './channel_section_header';
import styles from './main_sidebar.module.css';
import {type ChannelSection, categorySections, legacySections} from './sidebar_sections';
import {UnreadIndicator} from './unread_indicator';

/** Beside a permanent sidebar, the current channel stays in the unread section while the user reads it. */
const getKeptChannel = (state: GlobalState) =>
    hasPermanentSidebar(state) && !getViewingGlobalThreads(state) ? state.views.channel.keepChannelIdAsUnread : null;

/**
 * Uses the same kept channel as `getLegacySections`, so that the unread marks and the sections
 * agree about it.
 */
const getUnreadIds = (state: GlobalState) => getSortedUnreadChannelIds(state, getKeptChannel(state));

/**
 * Preferences are strings, hence the comparison with 'true'. Favorites go to the top only if there
 * are any: with the preference on but no favorite channel, `favoritesAtTop` is false.
 */
function getLegacySections(state: GlobalState) {
    const {grouping, sorting, favorite_at_top} = getSidebarPreferences(state);
    const kept = getKeptChannel(state);
    const favoritesAtTop = favorite_at_top === 'true' && getSortedFavoriteChannelIds(state, kept).length > 0;
    return getOrderedChannelIds(state, kept, {grouping, sorting, favoritesAtTop});
}

/**
 * Only one of `fixed` and `categories` is set at a time. The other selector returns undefined, so
 * the source that is not in use costs no work and causes no rendering.
 */
function useSections() {
    const isLegacy = useSelector(shouldShowLegacySidebar);
    const permissions = useSelector(getChannelPermissions, sameFields);
    const unreadIds = useSelector(getUnreadIds);
    const currentChannelId = useSelector(getCurrentChannelId);
    const fixed = useSelector(state => (isLegacy ? getLegacySections(state) : undefined));
    const categories = useSelector(state => (isLegacy ? undefined : getCategoriesWithFilteredChannelIds(state)));
    // Keeps the same array until one of the inputs changes. `permissions` is compared by its
    // fields above, because a new object from each store update would otherwise rebuild the
    // sections every time. The legacy sections depend on the permissions, the categories on the
    // unread and current channels.
    const sections = useMemo(
        () =>
            fixed
                ? legacySections(fixed, permissions)
                : categorySections(categories ?? [], unreadIds, currentChannelId),
        [fixed, permissions, categories, unreadIds, currentChannelId],
    );
    return {sections, unreadIds, currentChannelId};
}

/**
 * Defined outside the component, so the hook receives the same function at each render.
 */
const keepChannels = (shown: ChannelSection[], current: ChannelSection[]) => keepPlaces(shown, current, id => id);

/**
 * The scrolling list of the user's channels in the current team and the conversations that are not hidden, in sections,
 * with the unread ones first. Once it is scrolled, a button leads back to these.
 */
export function ChannelSections({onSelectChannel}: {onSelectChannel: (channelId: string) => void}) {
    const {sections: currentSections, unreadIds, currentChannelId} = useSections();
    // From here on `sections` means the rows to draw, which can differ from `currentSections`
    // until they are released.
    const {rows: sections, list, rowsRef, release, handlers} = useSteadyRows(currentSections, keepChannels);
    // The effect returns what `on` returns, which React calls as the cleanup on unmounting or when
    // `release` changes.
    useEffect(() => AppEventEmitter.on('MAIN_SIDEBAR_DID_CLOSE', release), [release]);
    useEffect(() => AppEventEmitter.on('MAIN_SIDEBAR_UNCOVERED', release), [release]);
    const [isScrolled, setScrolled] = useState(false);
    // This return must stay below all hooks, since React needs the same hooks in the same order at
    // each render.
    if (!sections.length) {
        return <Skeleton shape="row" />;
    }
    // Built from the drawn rows rather than the current sections, because the list asks for
    // headers by the ids that it was given.
    const sectionOf = new Map(sections.map(section => [section.id, section]));
    // The button is visible only if an unread channel other than the current one exists: with the
    // current channel as the sole unread one, it stays hidden. Scrolling counts once the offset
    // exceeds half the height of the row at index 1, so with a row of 48 pixels it starts above
    // 24. While that height is unknown it is taken as 0, and any positive offset counts.
    return (
        <div className={styles.channels} {...handlers}>
            {/* Before the list, where screen readers come across it. The list lacks the rows that are scrolled away. */}
            <UnreadIndicator
                visible={isScrolled && unreadIds.some(id => id !== currentChannelId)}
                onPress={() => {
                    // Must come before the scrolling. The wait for the next frame gives the
                    // released rows time to be drawn, as the list would otherwise move to the top
                    // of the old order.
                    release();
                    // By then, the unread channels are at the top.
                    requestAnimationFrame(() => {
                        // The scrolling is animated, so the focus is set with `preventScroll`,
                        // without which the browser could jump to the focused button at once.
                        // Index 0 is the first header and index 1 the first channel.
                        list.current?.scrollTo({top: 0, behavior: 'smooth'});
                        // The button disappears. The first channel is below the header.
                        list.current
                            ?.querySelector<HTMLElement>('[data-index="1"] button')
                            ?.focus({preventScroll: true});
                    });
                }}
            />
            <CustomList<string>
                ref={list}
                rowsRef={rowsRef}
                listType={SECTIONLIST}
                hasStickyHeaders
                data={sections}
                shouldRenderSeparator={false}
                // The first channel disappears behind the header of its section.
                onScroll={offset => setScrolled(offset > (rowsRef.current?.getItemSize(1) ?? 0) / 2)}
                renderHeader={id => {
                    // An id without a section gives an empty header instead of an error.
                    const section = sectionOf.get(id);
                    return <>{section && <ChannelSectionHeader {...section} />}</>;
                }}
                renderItem={({id}) => (
                    <ChannelItem channelId={id} isUnread={unreadIds.includes(id)} onSelectChannel={onSelectChannel} />
                )}
                testID="main_sidebar.channels"
            />
        </div>
    );
}
