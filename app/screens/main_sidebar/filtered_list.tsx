/*
 * Turns the typed term into rows of channels and people, and opens the one that is tapped or, on
 * Enter, the best match. A selector gathers the sources from the store, they are collected into
 * searchable items, and the term filters these into sections. The server searches hand nothing
 * back here: what they find appears once it changes those sources. Three forms of the term are in
 * use: the typed one for Enter, one that is a frame late for the list, and a debounced one for the
 * server.
 */
import {type Ref, useImperativeHandle, useMemo, useState} from 'react';
import {searchChannels} from '@/actions/channels/browse_channels';
import {makeGroupMessageVisibleIfNecessary} from '@/actions/direct_messages/show_direct_message';
import {getProfilesInTeam, searchProfiles} from '@/actions/users/profiles';
import {ChannelItem} from '@/components/channels/channel_item';
import {SectionHeader} from '@/components/kit/rows/row';
import {CustomList, SECTIONLIST} from '@/components/list/custom_list';
import {NoSearchResults} from '@/components/list/no_search_results';
import {BuildConfig} from '@/config';
import {useAfterFrame} from '@/hooks/use_after_frame';
import {useDebouncedTerm} from '@/hooks/use_debounced_term';
import {useBackgroundLoad} from '@/hooks/use_load';
import {useText} from '@/i18n/use_text';
import {General} from '@/model/general';
import {useDispatch, useSelector} from '@/store/react';
import {canViewArchivedChannels} from '@/store/selectors/channels/channel_browsing';
import {
    getArchivedChannels,
    getChannelsWithUnreadSection,
    getMyChannels,
    getOtherChannels,
} from '@/store/selectors/channels/channel_lists';
import {getConfig} from '@/store/selectors/config';
import {getCurrentChannelId, getCurrentTeamId, getCurrentUserId, getUsers} from '@/store/selectors/current';
import {getCurrentLocale} from '@/store/selectors/settings/i18n';
import {getDirectShowPreferences, getTeammateNameDisplaySetting} from '@/store/selectors/settings/preferences';
import type {ListedChannel} from '@/store/selectors/sidebar/channel_row';
import {getProfilesInCurrentTeam} from '@/store/selectors/users/profiles';
import {getUserIdsInChannels} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import {sameFields} from '@/utils/records';
import {
    collectSearchItems,
    SEARCH_SECTIONS,
    type SearchItem,
    type SearchItems,
    type SearchSection,
    type SearchSectionKey,
    searchSidebar,
} from './search_sections';

/**
 * Any other value limits the people to the team, also a setting that is missing.
 */
const isLimitedToTeam = (state: GlobalState) =>
    getConfig(state).RestrictDirectMessage !== General.RESTRICT_DIRECT_MESSAGE_ANY;

/**
 * Shared between runs of the selector, as a new `[]` would count as a changed source by identity.
 */
const NO_CHANNELS: never[] = [];

/**
 * `teammates` is undefined, not empty, where the user may message anyone. An empty list would stay
 * in use and leave no people to find.
 */
const getSearchSources = (state: GlobalState) => ({
    lists: getChannelsWithUnreadSection(state),
    myChannels: getMyChannels(state),
    otherChannels: getOtherChannels(state, false),
    archivedChannels: canViewArchivedChannels(state) ? getArchivedChannels(state) : NO_CHANNELS,
    profiles: getUsers(state),
    teammates: isLimitedToTeam(state) ? getProfilesInCurrentTeam(state) : undefined,
    members: getUserIdsInChannels(state),
    shown: getDirectShowPreferences(state),
    currentUserId: getCurrentUserId(state),
    nameDisplay: getTeammateNameDisplaySetting(state),
    locale: getCurrentLocale(state),
});

function useSearchItems() {
    // The selector builds a new object on each run. Comparing the fields keeps the former object
    // while they are the same, so that the memos below hold and `useResults` sees the same
    // `items`.
    const sources = useSelector(getSearchSources, sameFields);
    const {teammates, profiles} = sources;
    // Memoized because `collectSearchItems` caches the sorted people by the identity of this
    // array.
    const people = useMemo(() => teammates ?? profiles.values(), [teammates, profiles]);
    return useMemo(() => {
        // The name of such a preference is the id of the teammate: `{name: 'dana', value:
        // 'false'}` makes "dana" a closed id. That person is then listed among the direct messages
        // instead of the members.
        const closedIds = sources.shown.filter(({value}) => value === 'false').map(({name}) => name);
        return collectSearchItems({...sources, closedIds, people});
    }, [sources, people]);
}

/**
 * The sections together with the term and items that they were made from, which tell whether they
 * are out of date.
 */
interface Results {
    term: string;
    items: SearchItems;
    sections: SearchSection[];
}

/**
 * Returns the results for a term, and a function that searches for another one. Until the term changes, no row moves, so
 * that a tap opens what the user has read.
 */
function useResults(term: string) {
    const items = useSearchItems();
    const currentChannelId = useSelector(getCurrentChannelId);
    const [results, setResults] = useState<Results>();
    const search = (searched: string) => {
        // If "mar" is shown and a new profile arrives, the rows of "mar" keep their places. Once
        // the term is "mars", nothing is kept and the order starts afresh.
        const shown = results?.term === searched ? results.sections : [];
        return searchSidebar(items, searched, currentChannelId, {order: BuildConfig.DrawerSearchOrder, shown});
    };
    // Setting the state while rendering makes React render again at once, before it shows the
    // outdated rows. The second pass finds the same term and items, so it ends there. This needs
    // `items` to keep its identity between renders.
    if (results?.term !== term || results.items !== items) {
        setResults({term, items, sections: search(term)});
    }
    return {sections: results?.sections ?? [], search};
}

interface Props {
    term: string;
    onSelectChannel: (channelId: string, channel?: ListedChannel) => void;
    /** Opens the first result for the typed text, if there is one. */
    ref?: Ref<() => void>;
}

/** The channels and people that match a term. Stored ones are shown at once, more follow when the server responds. */
export function FilteredList({term, onSelectChannel, ref}: Props) {
    const text = useText();
    const dispatch = useDispatch();
    const teamId = useSelector(getCurrentTeamId);
    const isTeamOnly = useSelector(isLimitedToTeam);

    // Doesn't wait for a term, because with this limit the results include only people known to be
    // in the team.
    useBackgroundLoad(isTeamOnly ? {key: `people in team ${teamId}`, run: getProfilesInTeam(teamId, 0)} : undefined);
    const debouncedTerm = useDebouncedTerm(term);
    useBackgroundLoad(
        debouncedTerm
            ? {key: `people "${debouncedTerm}"`, run: searchProfiles(debouncedTerm, {allow_inactive: true})}
            : undefined,
    );
    // The first search doesn't tell who is in the team.
    useBackgroundLoad(
        debouncedTerm && isTeamOnly
            ? {
                  key: `people in team ${teamId} "${debouncedTerm}"`,
                  run: searchProfiles(debouncedTerm, {allow_inactive: true, team_id: teamId}),
              }
            : undefined,
    );
    // The debounced term is empty at the start of a search, and then there is nothing to ask the
    // server for, although the list already shows stored rows.
    useBackgroundLoad(
        debouncedTerm ? {key: `channels "${debouncedTerm}"`, run: searchChannels(teamId, debouncedTerm)} : undefined,
    );

    // Filters after the next frame, so that typing is not delayed.
    const {sections, search} = useResults(useAfterFrame(term));

    // Both a tap and Enter come through here. The search also finds groups that the sidebar hides,
    // so a group is made visible before it is opened.
    const select = (channelId: string, channel?: ListedChannel) => {
        if (channel?.type === General.GM_CHANNEL) {
            dispatch(makeGroupMessageVisibleIfNecessary(channelId));
        }
        // For a person, the id can be that of the user instead of a channel. The `fake` flag of
        // `channel` tells the receiver so, which is why it is passed along.
        onSelectChannel(channelId, channel);
    };
    // Has no dependencies, so the function is replaced after each render and knows the latest
    // term. A blank term opens nothing, although the list shows rows for it.
    useImperativeHandle(ref, () => () => {
        // The list may still show the results of the previous term.
        const results = term.trim() ? search(term).flatMap(({data}) => data) : [];
        // Groups are also found by the names of their members. Who types the name of a person wants to write only to them.
        const first = results.find(({channel}) => channel.type !== General.GM_CHANNEL) ?? results[0];
        // If the rows are a group with Cleo Marsh, then Cleo and Eli, "marsh" opens Cleo. If only
        // groups match, the first of them opens, and without a match the field keeps the focus.
        if (first) {
            // What the user types next is for the channel.
            (document.activeElement as HTMLElement).blur();
            select(first.id, first.channel);
        }
    });
    // The section ids can be cast for the titles, since `searchSidebar` drops keys that
    // `SEARCH_SECTIONS` doesn't have.
    return (
        <CustomList<SearchItem>
            listType={SECTIONLIST}
            hasStickyHeaders
            data={sections}
            searchTerm={term}
            shouldRenderSeparator={false}
            renderHeader={id => <SectionHeader>{text(SEARCH_SECTIONS[id as SearchSectionKey])}</SectionHeader>}
            renderItem={({item}) => (
                <ChannelItem
                    channelId={item.id}
                    channel={item.channel}
                    isUnread={item.isUnread}
                    onSelectChannel={select}
                />
            )}
            noResults={<NoSearchResults />}
            testID="main_sidebar.search_results"
        />
    );
}
