/*
 * Builds the rows for notifications, pinned messages, members, conversion and editing from one
 * table of options. The channel's type, its archived state and the permission flags set which
 * entries are shown; the rest are filtered out before rendering. An entry either opens a screen,
 * and then gets an arrow, or runs an action in place. Conversion is the one that runs in place: it
 * asks, dispatches and offers a retry on failure.
 */
import {convertChannelToPrivate} from '@/actions/channels/edit_channel';
import {alertErrorWithFallback, ask, tell} from '@/alerts/alerts';
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Row} from '@/components/kit/rows/row';
import {useSinglePress} from '@/hooks/use_single_press';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {isArchivedChannel, isDirectChannel} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';
import {goToScreen} from '@/navigation/helpers';
import type {BarText} from '@/navigation/types';
import {useDispatch, useSelector} from '@/store/react';
import {getChannelOptions} from '@/store/selectors/channels/channel_options';
import {getCurrentChannelStats} from '@/store/selectors/channels/channels';
import {getMyCurrentChannelMembership} from '@/store/selectors/current';
import {sameFields} from '@/utils/records';

/**
 * Keyed by the stored push level. The type is partial because the stored value is a plain string:
 * an unknown level finds no label, and the row then shows no value.
 */
const PUSH_LEVELS: Partial<Record<string, MessageId>> = {
    default: 'channel_header.notificationPreference.default',
    all: 'channel_header.notificationPreference.all',
    mention: 'channel_header.notificationPreference.mention',
    none: 'channel_header.notificationPreference.none',
};

/**
 * An entry should have either open or run. If both were set, open would win, and with neither a
 * press does nothing.
 */
interface Option {
    id: string;
    isShown: boolean;
    label: MessageId;
    icon: GlyphName;
    value?: string | number;
    /** Opens another screen under the option's own name. */
    open?: (title: BarText) => void;
    run?: () => void;
}

/** What leads from a channel to its members, messages and settings. */
export function OptionRows({channel}: {channel: ChannelRecord}) {
    const text = useText();
    const press = useSinglePress();
    const dispatch = useDispatch();
    const {canManageMembers, canConvert, canEdit} = useSelector(getChannelOptions, sameFields);
    // The counts and the membership below belong to the current channel and are not looked up by
    // the id of the prop. The caller therefore has to pass the current channel, or the rows would
    // mix the data of two channels.
    const stats = useSelector(getCurrentChannelStats);
    const member = useSelector(getMyCurrentChannelMembership);
    const isDirect = isDirectChannel(channel);
    // An archived channel keeps at most the member list, as the other entries require a live one.
    // An archived direct channel has no rows at all, since the member list is left out there too.
    const isLive = !isArchivedChannel(channel);
    // No membership, no setting and an empty setting are all treated as "default".
    const pushLevel = PUSH_LEVELS[member?.notify_props?.push || 'default'];

    const displayName = channel.display_name.trim();
    // Called from the question and again from the retry button of its own failure alert, which
    // skips the question.
    const convert = async () => {
        const {error} = await dispatch(convertChannelToPrivate(channel.id));
        if (!error) {
            tell({text: 'mobile.channel_info.convert_success', values: {displayName}});
            return;
        }
        // The retry goes through press again, because the alert's button is outside the row press
        // that started the first attempt.
        alertErrorWithFallback(text, error, 'mobile.channel_info.convert_failed', {displayName}, [
            {text: text('mobile.share_extension.error_close'), style: 'cancel'},
            {text: text('mobile.terms_of_service.alert_retry'), onPress: () => press(convert)},
        ]);
    };
    // Resolves after the conversion has finished, so the handler given to press covers the
    // question and the server call together.
    const askToConvert = async () => {
        const isSure = await ask({
            title: 'mobile.channel_info.alertTitleConvertChannel',
            text: 'mobile.channel_info.alertMessageConvertChannel',
            accept: 'mobile.channel_info.alertYes',
            decline: 'mobile.channel_info.alertNo',
            values: {displayName},
        });
        if (isSure) {
            await convert();
        }
    };

    // The order of the entries is their order on the screen. Counts fall back to 0 until the stats
    // are loaded.
    const options: Option[] = [
        {
            id: 'notification_preference',
            isShown: isLive && !isDirect && member !== undefined,
            label: 'channel_header.notificationPreference',
            icon: 'cellphone',
            value: pushLevel && text(pushLevel),
            open: title => goToScreen('ChannelNotificationPreference', title, {channelId: channel.id}),
        },
        {
            id: 'pinned_messages',
            isShown: isLive,
            label: 'channel_header.pinnedPosts',
            icon: 'pin-outline',
            value: stats?.pinnedpost_count ?? 0,
            open: title => goToScreen('PinnedPosts', title, {currentChannelId: channel.id}),
        },
        {
            id: 'manage_members',
            isShown: !isDirect,
            label: canManageMembers ? 'channel_header.manageMembers' : 'channel_header.viewMembers',
            icon: 'account-multiple-outline',
            value: stats?.member_count ?? 0,
            // Passes no channel id, unlike the two screens above.
            open: title => goToScreen('ChannelMembers', title),
        },
        {
            id: 'add_members',
            isShown: isLive && canManageMembers,
            label: 'channel_header.addMembers',
            icon: 'account-plus-outline',
            open: title => goToScreen('ChannelAddMembers', title),
        },
        {
            id: 'convert_private',
            isShown: isLive && canConvert,
            label: 'mobile.channel_info.convert',
            icon: 'lock',
            run: askToConvert,
        },
        {
            id: 'edit_channel',
            isShown: isLive && canEdit,
            label: 'mobile.channel_info.edit',
            icon: 'pencil-outline',
            open: title => goToScreen('EditChannel', title),
        },
    ];
    // The label serves twice: translated as the row title, and as a message id for the title of
    // the next screen. For "manage_members" without the permission, both say "viewMembers". The
    // arrow depends on open, so the conversion row has none.
    return options
        .filter(({isShown}) => isShown)
        .map(({id, label, icon, value, open, run}) => (
            <Row
                key={id}
                icon={icon}
                title={text(label)}
                value={value}
                trailing={open && <OrvicIcon name="chevron-right" />}
                onPress={() => press(() => (open ? open({id: label}) : run?.()))}
                testID={`channel_info.${id}.action`}
            />
        ));
}
