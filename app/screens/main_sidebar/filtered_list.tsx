import {useMemo} from 'react';
import {searchChannels} from '@/actions/channels/browse_channels';
import {makeGroupMessageVisibleIfNecessary} from '@/actions/conversations/show_conversation';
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
import {collectFindings, type Finding, findInDrawer, SEARCH_SECTIONS, type SearchSectionKey} from './search_sections';

const isLimitedToTeam = (state: GlobalState) =>
    getConfig(state).RestrictDirectMessage !== General.RESTRICT_DIRECT_MESSAGE_ANY;

const NO_CHANNELS: never[] = [];

const getKnown = (state: GlobalState) => ({
    lists: getChannelsWithUnreadSection(state),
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

function useFindings() {
    const known = useSelector(getKnown, sameFields);
    return useMemo(() => {
        const {teammates, shown, ...rest} = known;
        const closedIds = shown.filter(({value}) => value === 'false').map(({name}) => name);
        return collectFindings({...rest, closedIds, people: teammates ?? known.profiles.values()});
    }, [known]);
}

interface Props {
    term: string;
    onSelectChannel: (channelId: string, channel?: ListedChannel) => void;
}

/** The channels and people that a term finds: those on the device at once, then those that the server knows. */
export function FilteredList({term, onSelectChannel}: Props) {
    const text = useText();
    const dispatch = useDispatch();
    const teamId = useSelector(getCurrentTeamId);
    const onlyTeam = useSelector(isLimitedToTeam);
    const currentChannelId = useSelector(getCurrentChannelId);

    useBackgroundLoad(onlyTeam ? {key: `people in team ${teamId}`, run: getProfilesInTeam(teamId, 0)} : undefined);
    const settled = useDebouncedTerm(term);
    useBackgroundLoad(
        settled ? {key: `people "${settled}"`, run: searchProfiles(settled, {allow_inactive: true})} : undefined,
    );
    useBackgroundLoad(settled ? {key: `channels "${settled}"`, run: searchChannels(teamId, settled)} : undefined);

    const findings = useFindings();
    // The next letter goes first, whatever there is to look through.
    const wanted = useAfterFrame(term);
    const sections = useMemo(
        () => findInDrawer(findings, wanted, currentChannelId, BuildConfig.DrawerSearchOrder),
        [findings, wanted, currentChannelId],
    );

    const select = (channelId: string, channel?: ListedChannel) => {
        if (channel?.type === General.GM_CHANNEL) {
            dispatch(makeGroupMessageVisibleIfNecessary(channelId));
        }
        onSelectChannel(channelId, channel);
    };
    return (
        <CustomList<Finding>
            listType={SECTIONLIST}
            data={sections}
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
