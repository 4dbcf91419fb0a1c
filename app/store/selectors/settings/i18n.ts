import {deviceLocales} from '@platform/device';
import {General} from '@/model/general';
import {getCurrentUser} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';

export const getCurrentUserLocale = (state: GlobalState, defaultLocale: string = General.DEFAULT_LOCALE): string =>
    getCurrentUser(state)?.locale || defaultLocale;

/** The language that the app speaks: the user's, or else the device's. */
export const getCurrentLocale = (state: GlobalState): string =>
    getCurrentUserLocale(state, deviceLocales()[0] || General.DEFAULT_LOCALE);
