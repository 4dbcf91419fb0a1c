/*
 * Turns the state into a `mailto:` link with the ids, versions and recorded errors already in the
 * text. It only reads the state, so clearing the errors is left to the caller.
 */
import {appVersion, buildNumber} from '@platform/device';
import {encodeMailAddress} from '@/model/links';
import {getConfig} from '@/store/selectors/config';
import {getCurrentTeamId, getCurrentUserId} from '@/store/selectors/current';
import type {GlobalState} from '@/store/state';

/**
 * The result ends with an empty line, so the entries can be joined without a separator.
 */
const describeError = ({error, date}: GlobalState['errors'][number]): string => {
    // The error may be null or lack either field. Missing parts become empty text instead of
    // "undefined".
    const {message = '', stack = ''} = (error ?? {}) as {message?: string; stack?: string};
    return `Date: ${date}\nMessage: ${message}\nStack trace:\n${stack}\n\n`;
};

/** Returns the link to an email to the support, with the ids, versions and errors that they need. */
export function getProblemReportLink(state: GlobalState): string {
    const {SupportEmail = '', SiteName = '', Version = '', BuildNumber = ''} = getConfig(state);
    // With no errors the heading is left out as well, and the body ends at the platform line.
    const {errors} = state;
    const body = [
        'Please share a description of the problem:',
        '',
        '',
        `Current User Id: ${getCurrentUserId(state)}`,
        `Current Team Id: ${getCurrentTeamId(state)}`,
        `Server Version: ${Version} (Build ${BuildNumber})`,
        `App Version: ${appVersion} (Build ${buildNumber})`,
        'App Platform: android',
        ...(errors.length ? ['', 'Errors:', errors.map(describeError).join('')] : []),
    ].join('\n');
    const subject = `Problem with ${SiteName} mobile app`;
    // Subject and body are encoded so that their own characters cannot split the link: a line
    // break becomes `%0A` and an `&` becomes `%26`.
    return `mailto:${encodeMailAddress(SupportEmail)}?subject=${encodeURIComponent(subject)}&body=${encodeURIComponent(body)}`;
}
