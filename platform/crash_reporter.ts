/** One step on the way to a failure. */
export interface Breadcrumb {
    category: string;
    message: string;
    level?: 'warn';
    data?: Record<string, string>;
}

export interface CrashReport {
    logger: string;
    error?: unknown;
    message?: string;
    user: Record<string, unknown>;
    extra: Record<string, unknown>;
    tags: Record<string, string | undefined>;
}

const MOST_BREADCRUMBS = 100;
const trail: Breadcrumb[] = [];
let endpoint = '';

const describe = (error: unknown) =>
    error instanceof Error ? {name: error.name, message: error.message, stack: error.stack} : error;

/** Keeps the last steps in memory. They leave the device only with a report, and reports only once it was started. */
export const crashReporter = {
    start(url: string) {
        endpoint = url;
    },
    addBreadcrumb(breadcrumb: Breadcrumb) {
        trail.push(breadcrumb);
        if (trail.length > MOST_BREADCRUMBS) {
            trail.shift();
        }
    },
    send({error, ...report}: CrashReport) {
        if (endpoint) {
            const body = JSON.stringify({...report, error: describe(error), breadcrumbs: trail});
            fetch(endpoint, {method: 'POST', body, keepalive: true}).catch(() => undefined);
        }
    },
};
