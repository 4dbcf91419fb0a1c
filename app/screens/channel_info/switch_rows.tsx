import {updateChannelNotifyProps} from '@/actions/channels/channel_notifications';
import {muteChannel} from '@/actions/channels/mute_channel';
import {favoriteChannel, unfavoriteChannel} from '@/actions/sidebar/favorite_channel';
import {alertErrorWithFallback} from '@/alerts/alerts';
import {SwitchRow} from '@/components/kit/rows/switch_row';
import {useChoice} from '@/hooks/use_choice';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {areChannelMentionsIgnored, isChannelMuted, isFavoriteChannel} from '@/model/channels/channels';
import type {ChannelNotifyProps} from '@/model/channels/types';
import {Users} from '@/model/users/constants';
import {useDispatch, useSelector} from '@/store/react';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentUser} from '@/store/selectors/current';
import {getMyPreferences} from '@/store/selectors/settings/preferences';

/** What the user switches on and off for a channel. */
export function SwitchRows({channelId}: {channelId: string}) {
    const text = useText();
    const dispatch = useDispatch();
    const user = useSelector(getCurrentUser);
    const member = useSelector(state => getMyChannelMember(state, channelId));
    const favorite = useSelector(state => isFavoriteChannel(getMyPreferences(state), channelId));

    const tell = (fallback: MessageId) => (error: unknown) => alertErrorWithFallback(text, error, fallback);
    const save = (props: ChannelNotifyProps) => dispatch(updateChannelNotifyProps(user?.id ?? '', channelId, props));
    const tellUnsaved = tell('channel_notifications.preference.save_error');

    const [isFavorite, setFavorite] = useChoice(
        favorite,
        chosen => dispatch((chosen ? favoriteChannel : unfavoriteChannel)(channelId)),
        tell('mobile.failed_network_action.title'),
    );
    const [isMuted, setMuted] = useChoice(
        isChannelMuted(member),
        chosen => dispatch(muteChannel(channelId, chosen)),
        tellUnsaved,
    );
    const [isIgnored, setIgnored] = useChoice(
        areChannelMentionsIgnored(member?.notify_props, user?.notify_props),
        chosen =>
            save({
                ignore_channel_mentions: chosen ? Users.IGNORE_CHANNEL_MENTIONS_ON : Users.IGNORE_CHANNEL_MENTIONS_OFF,
            }),
        tellUnsaved,
    );
    return (
        <>
            <SwitchRow
                icon="star-outline"
                title={text('mobile.routes.channelInfo.favorite')}
                checked={isFavorite}
                onChange={setFavorite}
                testID="channel_info.favorite.action"
            />
            <SwitchRow
                icon="bell-off-outline"
                title={text('channel_notifications.muteChannel.settings')}
                checked={isMuted}
                onChange={setMuted}
                testID="channel_info.mute.action"
            />
            <SwitchRow
                icon="at"
                title={text('channel_notifications.ignoreChannelMentions.settings')}
                checked={isIgnored}
                onChange={setIgnored}
                testID="channel_info.ignore_mentions.action"
            />
        </>
    );
}
