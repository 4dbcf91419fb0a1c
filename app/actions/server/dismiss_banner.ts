import type {ActionOf} from '@/store/actions';

/** Hides the announcement on this device until its text changes. */
export const dismissBanner = (text: string): ActionOf<'ANNOUNCEMENT_BANNER'> => ({
    type: 'ANNOUNCEMENT_BANNER',
    data: text,
});
