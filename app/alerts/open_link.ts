import type {FormatText} from '@/i18n/use_text';
import {tryOpenURL} from '@/model/links';
import {Alert} from '@/navigation/alert';

/** Opens a link outside the app, and tells the user when it can't be opened. */
export const openLink = (url: string, text: FormatText): void =>
    tryOpenURL(url, () => Alert.alert(text('mobile.link.error.title'), text('mobile.link.error.text')));
