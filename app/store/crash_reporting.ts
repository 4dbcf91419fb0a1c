import {crashReporter} from '@platform/crash_reporter';
import {BuildConfig} from '@/config';
import {ServerRequestError} from '@/model/server_error';
import {
    getCurrentChannelId,
    getCurrentTeamId,
    getCurrentUser,
    getMyCurrentChannelMembership,
} from '@/store/selectors/current';
import type {GlobalState} from './state';

/** The sources of reports, by which the crash reporter groups them. */
export const LOGGER_SCRIPT = 'script';
export const LOGGER_SCRIPT_WARNING = 'script-warning';
export const LOGGER_EXTENSION = 'extension';

/** The breadcrumb category for errors from the server. */
export const BREADCRUMB_UNCAUGHT_APP_ERROR = 'uncaught-app-error';
export const BREADCRUMB_UNCAUGHT_NON_ERROR = 'uncaught-non-error';
export const BREADCRUMB_STORE_ACTION = 'store-action';

type StateHolder = {getState: () => GlobalState};

/** Starts the crash reporter, if the build has one. */
export function initializeSentry(): void {
    if (BuildConfig.SentryEnabled && BuildConfig.SentryDsnAndroid) {
        crashReporter.start(BuildConfig.SentryDsnAndroid);
    }
}

/**
 * Returns the user, team and channel for a crash report, without names or email addresses. Undefined if the server has
 * diagnostics disabled.
 */
function getReportContext(state: GlobalState) {
    const user = getCurrentUser(state);
    const {config} = state.entities.general;
    if (!user || (config.EnableDiagnostics ?? 'true') !== 'true') {
        return undefined;
    }
    const teamId = getCurrentTeamId(state);
    const channel = state.entities.channels.channels[getCurrentChannelId(state)];
    return {
        user: {userID: user.id, email: '', username: '', extra: {locale: user.locale, roles: user.roles}},
        extra: {
            currentTeam: teamId ? {id: teamId} : undefined,
            currentTeamMember: {roles: state.entities.teams.myMembers[teamId]?.roles},
            currentChannel: channel && {id: channel.id, type: channel.type},
            currentChannelMember: {roles: getMyCurrentChannelMembership(state)?.roles},
            config: Object.fromEntries(Object.entries(config).filter(([name]) => name.startsWith('Build'))),
        },
        tags: {serverBuildHash: config.BuildHash, serverBuildNumber: config.BuildNumber},
    };
}

function sendReport(what: {error: unknown} | {message: string}, logger: string, store: StateHolder | undefined): void {
    if (!BuildConfig.SentryEnabled || !store) {
        return;
    }
    try {
        const context = getReportContext(store.getState());
        if (context) {
            crashReporter.send({...what, logger, ...context});
        }
    } catch {
        // An error in here would lead to the next report.
    }
}

/**
 * Sends an error to the crash reporter, unless the build or the server disables that. Needs a store with a signed-in
 * user.
 */
export function captureException(error: unknown, logger: string, store?: StateHolder): void {
    if (error) {
        sendReport({error}, logger, store);
    }
}

/** Sends a message to the crash reporter, under the same conditions as `captureException`. */
export function captureMessage(message: string, logger: string, store?: StateHolder): void {
    if (message) {
        sendReport({message}, logger, store);
    }
}

/**
 * Sends an uncaught error. Errors from the server, and other thrown objects, become breadcrumbs of the next report. Only
 * breadcrumbs contain `isFatal`.
 */
export function captureScriptException(error: unknown, isFatal: boolean, store?: StateHolder): void {
    if (error instanceof Error && !(error instanceof ServerRequestError)) {
        captureException(error, LOGGER_SCRIPT, store);
    } else {
        captureNonErrorAsBreadcrumb(error, isFatal);
    }
}

interface Failure {
    message?: string;
    intl?: {defaultMessage?: string};
    server_error_id?: string;
    status_code?: number;
    url?: string;
}

/** Adds an error from the server, or another thrown object, to the breadcrumbs of the next report. */
export function captureNonErrorAsBreadcrumb(failure: unknown, isFatal: boolean): void {
    if (typeof failure !== 'object' || failure === null) {
        return;
    }
    const {message, intl, server_error_id, status_code, url = ''} = failure as Failure;
    const [, path] = /^https?:\/\/[^/]*(\/.*)/.exec(url) ?? [];
    crashReporter.addBreadcrumb({
        category: server_error_id ? BREADCRUMB_UNCAUGHT_APP_ERROR : BREADCRUMB_UNCAUGHT_NON_ERROR,
        level: 'warn',
        message: message || intl?.defaultMessage || 'no message provided',
        data: {
            isFatal: String(isFatal),
            ...(server_error_id && {server_error_id}),
            ...(status_code && {status_code: String(status_code)}),
            ...(path && {url: path}),
        },
    });
}
