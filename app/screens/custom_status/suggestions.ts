/*
 * Defines the ready-made statuses as fixed data, each with the duration it starts with.
 */
import type {MessageId} from '@/i18n/messages';
import {CustomStatusDuration, type CustomStatusDurationValue} from '@/model/users/custom_status';

interface Suggestion {
    emoji: string;
    /**
     * An id and not a text, so that the list can be built once and translated when it is shown. It
     * has to be unique, as it also serves as the row's React key.
     */
    message: MessageId;
    durationDefault: CustomStatusDurationValue;
}

/**
 * The order here is the order on the screen.
 */
export const CUSTOM_STATUS_SUGGESTIONS: readonly Suggestion[] = [
    {
        emoji: 'calendar',
        message: 'custom_status.suggestions.in_a_meeting',
        durationDefault: CustomStatusDuration.ONE_HOUR,
    },
    {
        emoji: 'hamburger',
        message: 'custom_status.suggestions.out_for_lunch',
        durationDefault: CustomStatusDuration.THIRTY_MINUTES,
    },
    {
        emoji: 'sneezing_face',
        message: 'custom_status.suggestions.out_sick',
        durationDefault: CustomStatusDuration.TODAY,
    },
    {
        emoji: 'house',
        message: 'custom_status.suggestions.working_from_home',
        durationDefault: CustomStatusDuration.TODAY,
    },
    {
        emoji: 'palm_tree',
        message: 'custom_status.suggestions.on_a_vacation',
        durationDefault: CustomStatusDuration.THIS_WEEK,
    },
];
