/**
 * Gives the stages of a request as literal string types.
 */
export const RequestStatus = {
    NOT_STARTED: 'not_started',
    STARTED: 'started',
    SUCCESS: 'success',
    FAILURE: 'failure',
    CANCELLED: 'cancelled',
} as const;
