/** What a chat server answers when it refuses: the app reads the status from the body. */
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

export const notFound = (what: string) =>
    new ApiError(404, `store.sql_${what}.get.app_error`, `Unable to find the existing ${what}.`);

export const forbidden = () =>
    new ApiError(403, 'api.context.permissions.app_error', 'You do not have the appropriate permissions.');

export const invalidParam = (name: string) =>
    new ApiError(400, 'api.context.invalid_body_param.app_error', `Invalid or missing ${name} in request body.`);

export const invalidUrlParam = (name: string) =>
    new ApiError(
        400,
        'api.context.invalid_url_param.app_error',
        `Invalid or missing ${name} parameter in request URL.`,
    );

/** People leave pages and lose their network: a request that its client broke off is no fault of the server's. */
const isBrokenOff = (error: unknown): boolean =>
    error instanceof Error && 'code' in error && error.code === 'ECONNRESET';

/** What is told of an error, whose own words are for the server's log. */
export function refusal(error: unknown): ApiError {
    if (error instanceof ApiError) {
        return error;
    }
    if (error instanceof SyntaxError) {
        return new ApiError(400, 'api.context.invalid_body.app_error', 'The request body is not valid JSON.');
    }
    if (!isBrokenOff(error)) {
        console.error(error);
    }
    return new ApiError(500, 'api.context.internal.app_error', 'The server failed to answer the request.');
}
