export const RequestStatus = {
    NOT_STARTED: 'not_started',
    STARTED: 'started',
    SUCCESS: 'success',
    FAILURE: 'failure',
    CANCELLED: 'cancelled',
} as const;

export type RequestStatusValue = (typeof RequestStatus)[keyof typeof RequestStatus];

export interface RequestState {
    status: RequestStatusValue;
    /** The error of the last failure; for the websocket the number of failed attempts. */
    error: unknown;
}

export interface ErrorEntry {
    /** Whether the error may be shown to the user. */
    displayable: boolean;
    error: unknown;
    /** The time of logging, as "Mon, 21 Dec 2026 03:35:37 GMT". */
    date: string;
}
