import {useMemo} from 'react';
import {getChannels, searchChannels} from '@/actions/channels/browse_channels';
import {ChannelListRow} from '@/components/channels/channel_list_row';
import {ListSearch} from '@/components/list/list_search';
import {PagedList} from '@/components/list/paged_list';
import {usePagedSearch} from '@/hooks/use_paged_search';
import {useText} from '@/i18n/use_text';
import {filterChannelsMatchingTerm} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import {useSelector} from '@/store/react';
import {getCurrentTeamId} from '@/store/selectors/current';
import type {OptionsProps} from './options_props';

/** The options of a channel menu: the current team's public channels. A search also finds the user's private ones. */
export function ChannelOptions({selectedIds, onChoose, children}: OptionsProps) {
    const text = useText();
    const teamId = useSelector(getCurrentTeamId);
    const list = usePagedSearch<ChannelRecord>({
        getPage: page => getChannels(teamId, page),
        search: term => searchChannels(teamId, term.toLowerCase()),
    });
    const {term, items, results = [], setTerm} = list;
    const shown = useMemo(
        () => (term ? filterChannelsMatchingTerm(results, term.trim()) : [...items]),
        [term, items, results],
    );
    return (
        <>
            <ListSearch value={term} onChange={setTerm} testID="selector_screen.search_bar" />
            {children}
            <PagedList<ChannelRecord>
                list={list}
                data={shown}
                canRefresh={false}
                shouldRenderSeparator={false}
                loadingText={text('mobile.loading_channels')}
                testID="selector_screen.custom_list"
                renderItem={({id, item}) => (
                    <ChannelListRow
                        id={id}
                        selectable
                        selected={selectedIds.includes(id)}
                        onPress={value => onChoose({text: item.display_name, value})}
                        testID="selector_screen.custom_list.channel_item"
                    />
                )}
            />
        </>
    );
}
