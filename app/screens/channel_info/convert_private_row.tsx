/*
 * Renders a row that asks for confirmation, converts the channel and reports how it went. The
 * question and the conversion are separate functions, so that the failure alert can start the
 * conversion again without asking twice.
 */
import {convertChannelToPrivate} from '@/actions/channels/edit_channel';
import {alertErrorWithFallback, ask, tell} from '@/alerts/alerts';
import {useText} from '@/i18n/use_text';
import type {ChannelRecord} from '@/model/channels/types';
import {useDispatch} from '@/store/react';
import {ChannelInfoActionRow} from './channel_info_action_row';

/**
 * Makes a public channel private after a confirmation, as this can't be undone. The caller leaves the row out for other
 * channels, and for users without the permission.
 */
export function ConvertPrivateRow({channel}: {channel: ChannelRecord}) {
    const text = useText();
    const dispatch = useDispatch();
    // Trimmed once here, as the question, the success message and the failure alert all put the
    // name into their text.
    const displayName = channel.display_name.trim();

    // Refers to itself as the retry handler below. A retry that fails shows the alert again, so
    // the user can repeat it until it works or close the alert.
    const convert = async () => {
        const {error} = await dispatch(convertChannelToPrivate(channel.id));
        // Failure arrives as an error field in the result of the action, which is why there is no
        // try block.
        if (!error) {
            tell({text: 'mobile.channel_info.convert_success', values: {displayName}});
            return;
        }
        alertErrorWithFallback(text, error, 'mobile.channel_info.convert_failed', {displayName}, [
            {text: text('mobile.share_extension.error_close'), style: 'cancel'},
            {text: text('mobile.terms_of_service.alert_retry'), onPress: convert},
        ]);
    };
    const askToConvert = async () => {
        const isSure = await ask({
            title: 'mobile.channel_info.alertTitleConvertChannel',
            text: 'mobile.channel_info.alertMessageConvertChannel',
            accept: 'mobile.channel_info.alertYes',
            decline: 'mobile.channel_info.alertNo',
            values: {displayName},
        });
        // Declining ends here, with nothing dispatched.
        if (isSure) {
            await convert();
        }
    };
    return (
        <ChannelInfoActionRow
            id="convert_private"
            icon="lock"
            label="mobile.channel_info.convert"
            action={askToConvert}
        />
    );
}
