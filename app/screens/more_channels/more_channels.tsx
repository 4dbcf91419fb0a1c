import {dismissKeyboard} from '@platform/keyboard';
import {useEffect, useEffectEvent, useMemo, useState} from 'react';
import {searchChannels} from '@/actions/channels/browse_channels';
import {setChannelDisplayName} from '@/actions/channels/channel_view';
import {joinChannel} from '@/actions/channels/join_channel';
import {handleSelectChannel} from '@/actions/channels/switch_channel';
import {alertErrorWithFallback} from '@/alerts/alerts';
import {ChannelListRow} from '@/components/channels/channel_list_row';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Chip} from '@/components/kit/buttons/button';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {ListSearch} from '@/components/list/list_search';
import {PagedList} from '@/components/list/paged_list';
import {useCloseModal} from '@/hooks/use_close_modal';
import {usePagedSearch} from '@/hooks/use_paged_search';
import {useText} from '@/i18n/use_text';
import {closeMainSideMenu, goToScreen, setButtons} from '@/navigation/helpers';
import {showBottomSheetWithOptions} from '@/navigation/open/bottom_sheet';
import {useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector, useStore} from '@/store/react';
import {showCreateOption} from '@/store/selectors/channels/channel_permissions';
import {getChannel, getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';
import {concatStyles} from '@/styles/class_names';
import {sameFields} from '@/utils/records';
import {CHANNEL_KINDS, type ChannelKindName, channelKindNames} from './channel_kinds';
import styles from './more_channels.module.css';

const getOfferedKinds = (state: GlobalState) => channelKindNames.filter(name => CHANNEL_KINDS[name].isOffered(state));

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

/** Lists the channels of the current team that the user can join. */
export function MoreChannels({categoryId}: ScreenProps['MoreChannels']) {
    const text = useText();
    const dispatch = useDispatch();
    const {getState} = useStore();
    const componentId = useComponentId();
    const [kind, setKind] = useState<ChannelKindName>('public');
    const [joining, setJoining] = useState(false);
    const [term, setTerm] = useState('');
    const offered = useSelector(getOfferedKinds, sameFields);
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
    const shown = useMemo(() => {
        const wanted = term.toLowerCase();
        return stored.filter(channel =>
            [channel.name, channel.display_name].some(name => name.toLowerCase().includes(wanted)),
        );
    }, [stored, term]);

    const canCreate = useSelector(state => showCreateOption(state, getCurrentTeamId(state), 'O'));
    const createText = text('mobile.create_channel');
    useEffect(() => {
        const create = {id: 'create-pub-channel', text: createText, enabled: !joining};
        setButtons(componentId, {rightButtons: canCreate ? [create] : []});
    }, [componentId, canCreate, createText, joining]);

    const closeModal = useCloseModal();
    const close = () => {
        dismissKeyboard();
        closeModal();
    };
    useTopBarButtons(id => {
        if (id === 'close-more-channels') {
            close();
        } else if (id === 'create-pub-channel') {
            goToScreen('CreateChannel', {id: 'mobile.create_channel.public'}, {channelType: 'O'});
        }
    });

    const choose = async (channelId: string) => {
        const state = getState();
        const displayName = getChannel(state, channelId)?.display_name ?? '';
        setJoining(true);
        // The list of archived channels includes those of which the user is a member.
        const {error} = getMyChannelMember(state, channelId)
            ? {}
            : await dispatch(joinChannel(getCurrentUserId(state), {channelId, categoryId}));
        if (error) {
            alertErrorWithFallback(text, error, 'mobile.join_channel.error', {displayName});
            setJoining(false);
            return;
        }
        dispatch(setChannelDisplayName(displayName));
        await dispatch(handleSelectChannel(channelId));
        closeMainSideMenu();
        close();
    };

    const chooseKind = () =>
        showBottomSheetWithOptions(
            {
                title: text('more_channels.dropdownTitle'),
                options: [...offered.map(name => text(CHANNEL_KINDS[name].name)), text('mobile.post.cancel')],
                cancelButtonIndex: offered.length,
            },
            index => setKind(offered[index] ?? kind),
        );

    if (joining) {
        return <LoadingSpinner />;
    }
    return (
        <>
            <ListSearch value={term} onChange={setTerm} testID="more_channels.search_bar" />
            {offered.length > 1 && (
                <div className={concatStyles('column', styles.kind)}>
                    <Chip onPress={chooseKind} testID="more_channels.kind">
                        {text(CHANNEL_KINDS[kind].shown)}
                        <OrvicIcon name="menu-down" className="icon-small" />
                    </Chip>
                </div>
            )}
            <PagedList
                list={list}
                data={shown}
                canRefresh={false}
                shouldRenderSeparator={false}
                loadingText={text('mobile.loading_channels')}
                emptyText={text('more_channels.noMore')}
                onRowPress={choose}
                testID="more_channels.custom_list"
                renderItem={({id, onPress}) => (
                    <ChannelListRow id={id} isArchived={kind === 'archived'} onPress={onPress as typeof choose} />
                )}
            />
        </>
    );
}
