import {useEffect, useState} from 'react';
import {getChannelStats} from '@/actions/channels/channel_stats';
import {setChannelDisplayName} from '@/actions/channels/channel_view';
import {getCustomEmojisInText} from '@/actions/emojis/custom_emojis';
import {useCloseModal} from '@/hooks/use_close_modal';
import {useBackgroundLoad} from '@/hooks/use_load';
import {isArchivedChannel} from '@/model/channels/channels';
import {useTopBarButtons} from '@/navigation/screen_context';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentChannel} from '@/store/selectors/channels/channels';
import {CallRows} from './call_rows';
import {ChannelHeaderBindings} from './channel_header_bindings';
import {ChannelInfoHeader} from './channel_info_header';
import {EndingRows} from './ending_rows';
import {OptionRows} from './option_rows';
import {SwitchRows} from './switch_rows';

/** What the current channel is about, and what the user can do with it. */
export function ChannelInfo() {
    const dispatch = useDispatch();
    const dismiss = useCloseModal();
    const channel = useSelector(getCurrentChannel);
    const {id = '', header = ''} = channel ?? {};
    const [openedId] = useState(id);

    useEffect(() => {
        // Whoever is removed from a channel comes to another one, and would leave that one by mistake.
        if (id !== openedId) {
            dismiss();
        }
    }, [id, openedId, dismiss]);
    useBackgroundLoad(id ? {key: `info of channel ${id}`, run: getChannelStats(id)} : undefined);
    useBackgroundLoad({key: `emoji in "${header}"`, run: getCustomEmojisInText(header)});
    useTopBarButtons(button => {
        if (button === 'close-info') {
            dismiss();
        }
    });

    const close = (isNameStale = true) => {
        if (isNameStale) {
            dispatch(setChannelDisplayName(''));
        }
        return dismiss();
    };
    const isLive = channel && !isArchivedChannel(channel);
    return (
        <main className="page" data-testid="channel_info.screen">
            {channel && (
                <>
                    <ChannelInfoHeader channel={channel} />
                    <div className="group">
                        {isLive && <SwitchRows channelId={id} />}
                        <OptionRows channel={channel} />
                    </div>
                    {isLive && <CallRows channel={channel} close={close} />}
                    {isLive && <ChannelHeaderBindings channelId={id} close={close} />}
                    <EndingRows channel={channel} close={close} />
                </>
            )}
        </main>
    );
}
