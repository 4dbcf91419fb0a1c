/*
 * Composes the info screen from rows that each handle their own action, and decides by the
 * channel's type, its archived state and the user's options which of them appear. The channel
 * comes from the store and not from a parameter, so the id at opening is remembered and compared
 * with the current one. Rows that end the visit share one `close` function.
 */
import {useEffect, useState} from 'react';
import {getChannelStats} from '@/actions/channels/channel_stats';
import {setChannelDisplayName} from '@/actions/channels/channel_view';
import {getCustomEmojisInText} from '@/actions/emojis/custom_emojis';
import {useCloseModal} from '@/hooks/use_close_modal';
import {useBackgroundLoad} from '@/hooks/use_load';
import {isArchivedChannel, isConversation, isDirectChannel} from '@/model/channels/channels';
import {useTopBarButtons} from '@/navigation/screen_context';
import {useDispatch, useSelector} from '@/store/react';
import {getChannelOptions} from '@/store/selectors/channels/channel_options';
import {getCurrentChannel} from '@/store/selectors/channels/channels';
import {sameFields} from '@/utils/records';
import {ArchiveChannelRow} from './archive_channel_row';
import {CallRows} from './call_rows';
import {ChannelHeaderBindings} from './channel_header_bindings';
import {ChannelInfoHeader} from './channel_info_header';
import {ConvertPrivateRow} from './convert_private_row';
import {LeaveChannelRow} from './leave_channel_row';
import {
    AddMembersRow,
    EditChannelRow,
    ManageMembersRow,
    NotificationPreferenceRow,
    PinnedMessagesRow,
} from './screen_rows';
import {FavoriteRow, IgnoreMentionsRow, MuteRow} from './switch_rows';

/**
 * Shows the details of the current channel, and rows for settings and actions. An archived channel has only those for
 * viewing members, leaving and unarchiving. The screen closes if another channel becomes the current one.
 */
export function ChannelInfo() {
    const dispatch = useDispatch();
    const dismiss = useCloseModal();
    const channel = useSelector(getCurrentChannel);
    const options = useSelector(getChannelOptions, sameFields);
    // The defaults let the hooks below run without a channel, as they can't be skipped.
    const {id = '', header = ''} = channel ?? {};
    // Has no setter on purpose of use: the state keeps the id of the first render for as long as
    // the screen is mounted.
    const [openedId] = useState(id);

    // Opened with "a", the screen stays while the id is "a" and is dismissed once it is "b", or ''
    // because no channel is left. Opened without a channel, both are '' and the empty page stays.
    useEffect(() => {
        // A user who is removed from the channel is moved to another one, which these rows must not act on.
        if (id !== openedId) {
            dismiss();
        }
    }, [id, openedId, dismiss]);
    useBackgroundLoad(id ? {key: `info of channel ${id}`, run: getChannelStats(id)} : undefined);
    // The key contains the header's text, so an edited header counts as a different load from the
    // previous one.
    useBackgroundLoad({key: `emoji in "${header}"`, run: getCustomEmojisInText(header)});
    useTopBarButtons(button => {
        if (button === 'close-info') {
            dismiss();
        }
    });

    // Called without an argument, it resets the name before dismissing. `ArchiveChannelRow` passes
    // false, which leaves the name as it is.
    const close = (isNameStale = true) => {
        if (isNameStale) {
            dispatch(setChannelDisplayName(''));
        }
        // The promise is returned because `ChannelHeaderBindings` expects one from `close`.
        return dismiss();
    };
    // Must come after all hooks, since returning earlier would change their number once a channel
    // appears.
    if (!channel) {
        return <main className="page" data-testid="channel_info.screen" />;
    }
    // Built once for both the archived and the normal layout. In a direct channel it is false,
    // which React renders as nothing.
    const manageMembers = !isDirectChannel(channel) && <ManageMembersRow canManage={options.canManageMembers} />;
    // The last group stands outside the archived check, so leaving and unarchiving remain possible
    // there. A conversation gets the leave row even if `canLeave` is false.
    return (
        <main className="page" data-testid="channel_info.screen">
            <ChannelInfoHeader channel={channel} />
            {isArchivedChannel(channel) ? (
                <div className="group">{manageMembers}</div>
            ) : (
                <>
                    <div className="group">
                        <FavoriteRow channelId={id} />
                        <MuteRow channelId={id} />
                        <IgnoreMentionsRow channelId={id} />
                        {!isDirectChannel(channel) && <NotificationPreferenceRow channelId={id} />}
                        <PinnedMessagesRow channelId={id} />
                        {manageMembers}
                        {options.canManageMembers && <AddMembersRow />}
                        {options.canConvert && <ConvertPrivateRow channel={channel} />}
                        {options.canEdit && <EditChannelRow />}
                    </div>
                    <CallRows channel={channel} close={close} />
                    <ChannelHeaderBindings channelId={id} close={close} />
                </>
            )}
            <div className="group">
                {(options.canLeave || isConversation(channel)) && <LeaveChannelRow channel={channel} close={close} />}
                {(options.canArchive || options.canUnarchive) && <ArchiveChannelRow channel={channel} close={close} />}
            </div>
        </main>
    );
}
