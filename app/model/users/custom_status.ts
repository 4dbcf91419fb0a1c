/** How long a custom status lasts, as the server stores it. */
export const CustomStatusDuration = {
    DONT_CLEAR: '',
    THIRTY_MINUTES: 'thirty_minutes',
    ONE_HOUR: 'one_hour',
    FOUR_HOURS: 'four_hours',
    TODAY: 'today',
    THIS_WEEK: 'this_week',
    DATE_AND_TIME: 'date_and_time',
} as const;

export type CustomStatusDurationValue = (typeof CustomStatusDuration)[keyof typeof CustomStatusDuration];

/** Each duration's label. */
export const durationValues = {
    '': {id: 'custom_status.expiry_dropdown.dont_clear', defaultMessage: "Don't clear"},
    thirty_minutes: {id: 'custom_status.expiry_dropdown.thirty_minutes', defaultMessage: '30 minutes'},
    one_hour: {id: 'custom_status.expiry_dropdown.one_hour', defaultMessage: '1 hour'},
    four_hours: {id: 'custom_status.expiry_dropdown.four_hours', defaultMessage: '4 hours'},
    today: {id: 'custom_status.expiry_dropdown.today', defaultMessage: 'Today'},
    this_week: {id: 'custom_status.expiry_dropdown.this_week', defaultMessage: 'This week'},
    date_and_time: {id: 'custom_status.expiry_dropdown.date_and_time', defaultMessage: 'Date and Time'},
} as const satisfies Record<CustomStatusDurationValue, {id: string; defaultMessage: string}>;

export const CustomStatus = {
    durationValues,
    CUSTOM_STATUS_TEXT_CHARACTER_LIMIT: 100,
    /** An app event: the custom status was set, or could not be set or removed. Carries the error. */
    SET_CUSTOM_STATUS: 'set_custom_status',
} as const;
