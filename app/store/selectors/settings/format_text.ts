import {getTextIn} from '@/i18n/locales';
import type {FormatText} from '@/i18n/use_text';
import type {GlobalState} from '@/store/state';
import {getCurrentLocale} from './i18n';

/** Formats texts in the user's language outside of components, which call `useText`. */
export const getFormatText =
    (state: GlobalState): FormatText =>
    (id, values = {}) =>
        getTextIn(getCurrentLocale(state), id, values);
