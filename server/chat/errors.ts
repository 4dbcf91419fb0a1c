/** An error that is sent to the client. The body repeats the status, because clients read it from there. */
export class ApiError extends Error {
    constructor(
        readonly status: 400 | 401 | 403 | 404 | 405 | 409 | 413 | 500 | 501 | 503,
        readonly id: string,
        message: string,
    ) {
        super(message);
    }

    toJSON() {
        return {id: this.id, message: this.message, status_code: this.status};
    }
}

export const notFound = (what: string): ApiError =>
    new ApiError(404, `store.sql_${what}.get.app_error`, `Unable to find the existing ${what}.`);

export const forbidden = (): ApiError =>
    new ApiError(403, 'api.context.permissions.app_error', 'You do not have the appropriate permissions.');

export const invalidParam = (name: string): ApiError =>
    new ApiError(400, 'api.context.invalid_body_param.app_error', `Invalid or missing ${name} in request body.`);

export const invalidUrlParam = (name: string): ApiError =>
    new ApiError(
        400,
        'api.context.invalid_url_param.app_error',
        `Invalid or missing ${name} parameter in request URL.`,
    );

/** Whether the client closed the connection during the request. That happens all the time, and is not logged. */
const isAbortedByClient = (error: unknown): boolean =>
    error instanceof Error && 'code' in error && error.code === 'ECONNRESET';

/**
 * Returns the error to send. Any `SyntaxError` counts as invalid JSON from the client, and is not logged. Other
 * unexpected errors are logged, and clients get a general one without details.
 */
export function toApiError(error: unknown): ApiError {
    if (error instanceof ApiError) {
        return error;
    }
    if (error instanceof SyntaxError) {
        return new ApiError(400, 'api.context.invalid_body.app_error', 'The request body is not valid JSON.');
    }
    if (!isAbortedByClient(error)) {
        console.error(error);
    }
    return new ApiError(500, 'api.context.internal.app_error', 'The server failed to answer the request.');
}
