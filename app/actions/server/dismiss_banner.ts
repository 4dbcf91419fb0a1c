import type {ActionOf} from '@/store/actions';

/** An announcement with the same text is not shown again on this device. */
export const dismissBanner = (text: string): ActionOf<'ANNOUNCEMENT_BANNER'> => ({
    type: 'ANNOUNCEMENT_BANNER',
    data: text,
});
