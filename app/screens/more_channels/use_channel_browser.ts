import {useEffect, useEffectEvent, useMemo, useState} from 'react';
import {searchChannels} from '@/actions/channels/browse_channels';
import {usePagedSearch} from '@/hooks/use_paged_search';
import {useSelector} from '@/store/react';
import {getCurrentTeamId} from '@/store/selectors/current';
import {foldCase} from '@/utils/fold_case';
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
    const channels = useMemo(() => {
        const wanted = foldCase(term);
        return stored.filter(channel =>
            [channel.name, channel.display_name].some(name => foldCase(name).includes(wanted)),
        );
    }, [stored, term]);
    return {kind, setKind, term, setTerm, list, channels};
}
