/*
 * Checks the order in which `getErrorElement` reports its reasons. The test starts with a share
 * that fails every check and mends one thing per step, so each result shows which reason comes
 * next. Error views are compared by their English message, and elements without a message by the
 * name of their component.
 */
import {expect, test} from 'vitest';
import {getTextIn} from '@/i18n/locales';
import {getErrorElement} from './share_errors';
import type {ShareFile} from './shared_items';

/**
 * 50 * 1,048,576 = 52,428,800 bytes, which the error text shows as 50 MB.
 */
const LIMIT = 50 * 2 ** 20;

/** Each step removes the reason for the refusal before it. */
const steps: Array<[change: object, shown: string]> = [
    [{}, 'LoadingSpinner'],
    [{loading: false}, 'ShareErrorView'],
    [{authorized: true}, 'You must belong to a team before you can share files.'],
    [{team: {id: 't'}}, 'File uploads from mobile are disabled. Please contact your System Admin for more details.'],
    [{areAllowed: true}, 'Corvantis needs access to the device storage to share files.'],
    [{hasPermission: true}, 'Sharing is limited to a maximum of 10 files.'],
    [{files: Array<ShareFile>(10)}, 'File attachments shared in Corvantis must be less than 50 MB.'],
    [{totalSize: LIMIT}, 'the form'],
];

test('gives the first reason why a share is refused', () => {
    const situation = {
        loading: true,
        authorized: false,
        team: undefined,
        areAllowed: false,
        hasPermission: false,
        files: Array<ShareFile>(11),
        totalSize: LIMIT + 1,
    };
    const shown = steps.map(([change]) => {
        // `Object.assign` changes `situation` itself, so the changes add up and the steps depend
        // on their order.
        const {team, areAllowed, ...share} = Object.assign(situation, change);
        // Both limits are inclusive: 10 files and exactly `LIMIT` bytes pass, while 11 files and
        // one byte more are refused.
        const limits = {areAllowed, maxCount: 10, maxSize: LIMIT};
        const element = getErrorElement({share, limits, team, text: (...message) => getTextIn('en', ...message)});
        return element ? (element.props.message ?? element.type.name) : 'the form';
    });
    expect(shown).toEqual(steps.map(([, expected]) => expected));
});
