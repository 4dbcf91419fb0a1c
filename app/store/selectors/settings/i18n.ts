import {deviceLocales} from '@platform/device';
import {General} from '@/model/general';
import {getCurrentUser} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';

/** The user's language, or else the fallback, which is English by default. Ignores the language of the device. */
export const getCurrentUserLocale = (state: GlobalState, fallback: string = General.DEFAULT_LOCALE): string =>
    getCurrentUser(state)?.locale || fallback;

/** The language of the app: the user's, or else the device's. */
export const getCurrentLocale = (state: GlobalState): string =>
    getCurrentUser(state)?.locale || deviceLocales()[0] || General.DEFAULT_LOCALE;
