/*
 * Lets the user find a channel and open it. `useChannelBrowser` supplies the list, the search term
 * and the kind, and this component adds the top bar and the press on a row. A press joins the
 * channel if needed, then opens it if the user has not moved on, and at last shows the main
 * screen. While that runs, a spinner replaces the list.
 */
import {dismissKeyboard} from '@platform/keyboard';
import {letTypeAhead} from '@platform/typed_ahead';
import {useEffect, useState} from 'react';
import {setChannelDisplayName} from '@/actions/channels/channel_view';
import {joinChannel} from '@/actions/channels/join_channel';
import {handleSelectChannel, startNavigation} from '@/actions/channels/switch_channel';
import {tell} from '@/alerts/alerts';
import {ChannelListRow} from '@/components/channels/channel_list_row';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {ListSearch} from '@/components/list/list_search';
import {PagedList} from '@/components/list/paged_list';
import {useCloseModal} from '@/hooks/use_close_modal';
import {useIsMounted} from '@/hooks/use_is_mounted';
import {useText} from '@/i18n/use_text';
import {goToScreen, setButtons, showMainScreen} from '@/navigation/helpers';
import {useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector, useStore} from '@/store/react';
import {showCreateOption} from '@/store/selectors/channels/channel_permissions';
import {getChannel, getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import {ChannelKindButton} from './channel_kind_button';
import {useChannelBrowser} from './use_channel_browser';

/**
 * A searchable list of the current team's public, shared or archived channels. It leaves out joined channels that are
 * not archived. A press opens a channel, and joins it first if necessary. `categoryId` is the sidebar category for the
 * joined channel. A button in the top bar creates a public channel, which does not go there.
 */
export function MoreChannels({categoryId}: ScreenProps['MoreChannels']) {
    const text = useText();
    const dispatch = useDispatch();
    // `join` reads the state at the time of the press, so the component needs no subscription for
    // it.
    const {getState} = useStore();
    const componentId = useComponentId();
    const {kind, setKind, term, setTerm, list, channels, onScroll} = useChannelBrowser();
    const [joining, setJoining] = useState(false);

    const canCreate = useSelector(state => showCreateOption(state, getCurrentTeamId(state), 'O'));
    const createText = text('mobile.create_channel');
    // Sets the buttons again whenever the permission, the label or `joining` changes. The create
    // button stays visible during a join, but disabled.
    useEffect(() => {
        const create = {id: 'create-pub-channel', text: createText, enabled: !joining};
        setButtons(componentId, {rightButtons: canCreate ? [create] : []});
    }, [componentId, canCreate, createText, joining]);

    const isMounted = useIsMounted();
    const closeModal = useCloseModal();
    const close = () => {
        dismissKeyboard();
        closeModal();
    };
    // The ids tie the presses to their buttons. 'create-pub-channel' must match the one set in the
    // effect above.
    useTopBarButtons(id => {
        if (id === 'close-more-channels') {
            close();
        } else if (id === 'create-pub-channel') {
            letTypeAhead();
            goToScreen('CreateChannel', {id: 'mobile.create_channel.public'}, {channelType: 'O'});
        }
    });

    // Joins and opens a channel. The promise settles only after the channel has been selected, and
    // it is handed to `letTypeAhead` by the list below.
    const join = async (channelId: string) => {
        // This snapshot is from before the join, so the membership looked up in it tells whether a
        // join is needed at all.
        const state = getState();
        const displayName = getChannel(state, channelId)?.display_name ?? '';
        setJoining(true);
        // Must start before the join is awaited. Only then can `isLatest` tell afterwards whether
        // the user has opened something else in the meantime.
        const isLatest = dispatch(startNavigation(isMounted));
        // The list of archived channels includes those of which the user is a member.
        const {error} = getMyChannelMember(state, channelId)
            ? {}
            : await dispatch(joinChannel(getCurrentUserId(state), {channelId, categoryId}));
        if (error) {
            tell({text: 'mobile.join_channel.error', values: {displayName}, error});
            // Brings the list back, so that the user can choose again. After a success the spinner
            // stays until the screen is left.
            setJoining(false);
            return;
        }
        // If the user has moved on, the new membership stays, but the channel is not opened.
        if (isLatest()) {
            dispatch(setChannelDisplayName(displayName));
            await dispatch(handleSelectChannel(channelId));
        }
        // The user may have closed this screen during the join. Going to the main screen then
        // could take them away from where they are now.
        if (isMounted()) {
            showMainScreen();
        }
    };

    // Comes after all hooks, as React needs the same hooks in each render. With the rows gone, no
    // second channel can be pressed during a join.
    if (joining) {
        return <LoadingSpinner />;
    }
    return (
        <>
            <ListSearch value={term} onChange={setTerm} testID="more_channels.search_bar" />
            <ChannelKindButton kind={kind} onChange={setKind} />
            <PagedList
                list={list}
                data={channels}
                canRefresh={false}
                shouldRenderSeparator={false}
                loadingText={text('mobile.loading_channels')}
                emptyText={text('more_channels.noMore')}
                onRowPress={channelId => letTypeAhead(join(channelId))}
                onScroll={onScroll}
                testID="more_channels.custom_list"
                renderItem={({id, onPress}) => (
                    <ChannelListRow id={id} isArchived={kind === 'archived'} onPress={onPress as typeof join} />
                )}
            />
        </>
    );
}
