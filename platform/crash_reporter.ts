/** An event that happened before a crash. */
export interface Breadcrumb {
    category: string;
    message: string;
    level?: 'warn';
    data?: Record<string, string>;
}

export interface CrashReport {
    /** Where the error was caught, such as "script" or "extension". */
    logger: string;
    error?: unknown;
    message?: string;
    user: Record<string, unknown>;
    extra: Record<string, unknown>;
    tags: Record<string, string | undefined>;
}

const MAX_BREADCRUMBS = 100;
const breadcrumbs: Breadcrumb[] = [];
let endpoint = '';

const serializeError = (error: unknown) =>
    error instanceof Error ? {name: error.name, message: error.message, stack: error.stack} : error;

/**
 * Sends crash reports, each with the last 100 breadcrumbs. `start` only sets the URL for them: no errors are caught
 * here, and reports before it are dropped. Network errors are ignored.
 */
export const crashReporter = {
    start(url: string) {
        endpoint = url;
    },
    addBreadcrumb(breadcrumb: Breadcrumb) {
        breadcrumbs.push(breadcrumb);
        if (breadcrumbs.length > MAX_BREADCRUMBS) {
            breadcrumbs.shift();
        }
    },
    send({error, ...report}: CrashReport) {
        if (endpoint) {
            const body = JSON.stringify({...report, error: serializeError(error), breadcrumbs: breadcrumbs});
            fetch(endpoint, {method: 'POST', body, keepalive: true}).catch(() => undefined);
        }
    },
};
