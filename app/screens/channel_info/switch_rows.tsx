/*
 * Offers switches for favorite, mute and ignored mentions, all built on one generic row. Each
 * switch supplies a selector for its stored value and a function that turns the new position into
 * an action. The generic row shows the chosen position through an optimistic value, dispatches the
 * action and reports a failure. A new switch therefore needs only these parts and its texts.
 */
import {updateChannelNotifyProps} from '@/actions/channels/channel_notifications';
import {muteChannel} from '@/actions/channels/mute_channel';
import type {AsyncAction} from '@/actions/server_call';
import {favoriteChannel, unfavoriteChannel} from '@/actions/sidebar/favorite_channel';
import {tell} from '@/alerts/alerts';
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {SwitchRow} from '@/components/kit/rows/switch_row';
import {useOptimisticValue} from '@/hooks/use_optimistic_value';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {areChannelMentionsIgnored, isChannelMuted} from '@/model/channels/channels';
import {Users} from '@/model/users/constants';
import {useDispatch, useSelector} from '@/store/react';
import {getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentUser, getCurrentUserId} from '@/store/selectors/current';
import {isFavoriteInCurrentTeam} from '@/store/selectors/sidebar/categories';
import type {GlobalState} from '@/store/state';

/* Switches for the user's settings of a channel. */

interface ChannelSwitchProps {
    /**
     * Becomes the middle part of the test id: "mute" gives "channel_info.mute.action".
     */
    id: string;
    icon: GlyphName;
    label: MessageId;
    /** Reads the stored value. A value from the parent component could be outdated: the parent renders up to 100 ms later. */
    selectStored: (state: GlobalState) => boolean;
    /**
     * Returns the action without dispatching it; the row does that. It receives the new position,
     * not the old one.
     */
    save: (isOn: boolean) => AsyncAction<unknown>;
    /** Shown if the error has no message of its own, or if the server was not reached. */
    saveError?: MessageId;
}

/**
 * Not exported: the switches below are the way to use it, which keeps the selector and the save
 * function of a setting together.
 */
function ChannelSwitchRow({id, icon, label, selectStored, save, saveError}: ChannelSwitchProps) {
    const text = useText();
    const dispatch = useDispatch();
    // Takes the stored value, the save function and the error handler, in this order. The promise
    // from dispatch is returned from the save function, so the hook can follow the outcome.
    // Without a saveError, the text about notification preferences is used.
    const [isOn, setOn] = useOptimisticValue(
        useSelector(selectStored),
        chosen => dispatch(save(chosen)),
        error => tell({text: saveError ?? 'channel_notifications.preference.save_error', error}),
    );
    return (
        <SwitchRow
            icon={icon}
            title={text(label)}
            checked={isOn}
            onChange={setOn}
            testID={`channel_info.${id}.action`}
        />
    );
}

interface Props {
    channelId: string;
}

/**
 * There are two separate actions, so the new position picks one and the channel id is applied to
 * it. This switch sets its own error text, as the default one speaks of notification preferences.
 */
export const FavoriteRow = ({channelId}: Props) => (
    <ChannelSwitchRow
        id="favorite"
        icon="star-outline"
        label="mobile.routes.channelInfo.favorite"
        selectStored={state => isFavoriteInCurrentTeam(state, channelId)}
        save={isOn => (isOn ? favoriteChannel : unfavoriteChannel)(channelId)}
        saveError="mobile.failed_network_action.title"
    />
);

/**
 * A single action covers both directions here, so the position is passed along. The selector goes
 * through the user's membership, which can be missing in the store, and isChannelMuted receives it
 * as it is.
 */
export const MuteRow = ({channelId}: Props) => (
    <ChannelSwitchRow
        id="mute"
        icon="bell-off-outline"
        label="channel_notifications.muteChannel.settings"
        selectStored={state => isChannelMuted(getMyChannelMember(state, channelId))}
        save={isOn => muteChannel(channelId, isOn)}
    />
);

/** Turns off the notifications of @channel, @here and @all in the channel. */
export function IgnoreMentionsRow({channelId}: Props) {
    // Read during render, because save is given the new position and not the state.
    const userId = useSelector(getCurrentUserId);
    const {IGNORE_CHANNEL_MENTIONS_ON, IGNORE_CHANNEL_MENTIONS_OFF} = Users;
    // The position depends on two settings: those of the channel membership and those of the user.
    // Saving touches only the channel's, and switching off writes the OFF value explicitly instead
    // of clearing the field, so the choice is stored for this channel.
    return (
        <ChannelSwitchRow
            id="ignore_mentions"
            icon="at"
            label="channel_notifications.ignoreChannelMentions.settings"
            selectStored={state =>
                areChannelMentionsIgnored(
                    getMyChannelMember(state, channelId)?.notify_props,
                    getCurrentUser(state)?.notify_props,
                )
            }
            save={isOn =>
                updateChannelNotifyProps(userId, channelId, {
                    ignore_channel_mentions: isOn ? IGNORE_CHANNEL_MENTIONS_ON : IGNORE_CHANNEL_MENTIONS_OFF,
                })
            }
        />
    );
}
