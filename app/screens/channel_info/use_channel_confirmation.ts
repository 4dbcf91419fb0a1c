import {confirm} from '@/alerts/alerts';
import {useLocale} from '@/i18n/locale_provider';
import {lowerCase} from '@/i18n/lower_case';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {isOpenChannel} from '@/model/channels/channels';
import type {ChannelRecord} from '@/model/channels/types';

/** Returns a function that asks whether the user is sure. Its two texts can name the channel and its kind. */
export function useChannelConfirmation(channel: ChannelRecord) {
    const text = useText();
    const locale = useLocale();
    const kind = isOpenChannel(channel) ? 'mobile.channel_info.publicChannel' : 'mobile.channel_info.privateChannel';
    const term = text(kind);
    return (title: MessageId, message: MessageId): Promise<boolean> =>
        confirm({
            title: text(title, {term}),
            text: text(message, {term: lowerCase(term, locale), name: channel.display_name.trim()}),
            accept: text('mobile.channel_info.alertYes'),
            decline: text('mobile.channel_info.alertNo'),
        });
}
