import {useEffect, useEffectEvent, useMemo, useState} from 'react';
import {searchChannels} from '@/actions/channels/browse_channels';
import {usePagedSearch} from '@/hooks/use_paged_search';
import {useSelector} from '@/store/react';
import {getCurrentTeamId} from '@/store/selectors/current';
import {foldName} from '@/utils/fold_case';
import {byId} from '@/utils/records';
import {CHANNEL_KINDS, type ChannelKindName} from './channel_kinds';

/** Loads the channels of one kind into the store, page by page or by a search. */
function useChannels(kind: ChannelKindName, isShown: boolean) {
    const teamId = useSelector(getCurrentTeamId);
    return usePagedSearch(
        {
            getPage: page => CHANNEL_KINDS[kind].fetch(teamId, page),
            search: term => searchChannels(teamId, term.toLowerCase(), kind === 'archived'),
        },
        isShown,
    );
}

/**
 * Holds the selected kind of channels and the search term, and loads the matching channels of the current team. Leaves
 * out public and shared channels that the user has joined.
 */
export function useChannelBrowser() {
    const [kind, setKind] = useState<ChannelKindName>('public');
    const [term, setTerm] = useState('');
    const lists = {
        public: useChannels('public', kind === 'public'),
        shared: useChannels('shared', kind === 'shared'),
        archived: useChannels('archived', kind === 'archived'),
    };
    const list = lists[kind];
    const search = useEffectEvent(() => list.term !== term && list.setTerm(term));
    // biome-ignore lint/correctness/useExhaustiveDependencies: the same term is searched again for another kind
    useEffect(() => {
        search();
    }, [term, kind]);

    const stored = useSelector(CHANNEL_KINDS[kind].getStored);
    const {items, isComplete} = list;
    const [keepsAll, setKeepsAll] = useState(false);
    const isLimited = !term && !keepsAll && !isComplete && items.length > 0;
    const channels = useMemo(() => {
        if (isLimited) {
            // Searches have stored some channels of later pages. The list would jump when those between them arrive.
            const loadedIds = new Set(items.map(byId));
            return stored.slice(0, stored.findLastIndex(({id}) => loadedIds.has(id)) + 1);
        }
        const wanted = foldName(term.trim());
        return stored.filter(channel =>
            [channel.name, channel.display_name].some(name => foldName(name).includes(wanted)),
        );
    }, [stored, term, items, isLimited]);
    const onScroll = () => {
        // Until the first page arrives, all stored channels are listed. The list must not shrink while the user reads it.
        if (!term && items.length === 0) {
            setKeepsAll(true);
        }
    };
    return {kind, setKind, term, setTerm, list, channels, onScroll};
}
