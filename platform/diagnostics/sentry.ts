import {BrowserClient, defaultStackParser, type ErrorEvent, makeFetchTransport, Scope} from '@sentry/browser';
import type {Breadcrumb, CrashReport} from '../crash_reporter';

/** Removes what the library adds by itself, except for its own name. */
const removeAdditions = ({contexts, environment, sdkProcessingMetadata, ...event}: ErrorEvent): ErrorEvent => event;

/** Returns a function that sends crash reports to Sentry. */
export function connectSentry(dsn: string): (report: CrashReport, breadcrumbs: readonly Breadcrumb[]) => void {
    // Without `Sentry.init` and integrations, the library observes neither the page nor its requests.
    const client = new BrowserClient({
        dsn,
        transport: makeFetchTransport,
        stackParser: defaultStackParser,
        integrations: [],
        sendClientReports: false,
        dataCollection: {userInfo: false},
        beforeSend: removeAdditions,
    });
    client.init();
    return ({error, message, logger, user, extra, tags}, breadcrumbs) => {
        const scope = new Scope();
        scope.setUser(user).setExtras(extra).setTags(tags);
        scope.addEventProcessor(event => ({...event, logger}));
        for (const {level, ...breadcrumb} of breadcrumbs) {
            scope.addBreadcrumb({...breadcrumb, level: level && 'warning'});
        }
        if (message) {
            client.captureMessage(message, undefined, undefined, scope);
        } else {
            client.captureException(error, undefined, scope);
        }
    };
}
