/** An event that happened before a crash. */
export interface Breadcrumb {
    category: string;
    message: string;
    level?: 'warn';
    data?: Record<string, string>;
    /** In seconds. */
    timestamp: number;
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
let service: Promise<(report: CrashReport, breadcrumbs: readonly Breadcrumb[]) => void> | undefined;

/**
 * Sends crash reports to Sentry, each with the last 100 breadcrumbs. `start` only connects to the service: no errors are
 * caught here, and reports before it are dropped. Errors of the service are ignored.
 */
export const crashReporter = {
    start(dsn: string) {
        service ??= import('./diagnostics/sentry').then(({connectSentry}) => connectSentry(dsn));
        service.catch(() => undefined);
    },
    addBreadcrumb(breadcrumb: Omit<Breadcrumb, 'timestamp'>) {
        breadcrumbs.push({...breadcrumb, timestamp: Date.now() / 1000});
        if (breadcrumbs.length > MAX_BREADCRUMBS) {
            breadcrumbs.shift();
        }
    },
    send(report: CrashReport) {
        const earlier = [...breadcrumbs];
        service?.then(send => send(report, earlier)).catch(() => undefined);
    },
};
