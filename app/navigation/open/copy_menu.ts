import {copyText} from '@platform/clipboard';
import {getCachedConfig} from '@platform/managed_config';
import type {MessageId} from '@/i18n/messages';
import type {FormatText} from '@/i18n/use_text';
import {showBottomSheetWithOptions} from './bottom_sheet';

/** Shows a bottom sheet with the option to copy `content`, unless the managed configuration forbids copying. */
export function offerCopy(text: FormatText, label: MessageId, content: string): void {
    if (getCachedConfig().copyAndPasteProtection !== 'true') {
        const options = [text(label), text('mobile.post.cancel')];
        showBottomSheetWithOptions({options}, index => index === 0 && copyText(content));
    }
}
