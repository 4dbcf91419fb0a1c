import {expect, it} from 'vitest';
import type {ErrorEntry} from '@/model/requests';
import type {RequestsState} from '@/store/state';
import type {Action} from '../actions';
import {errors} from './errors';
import {requests} from './requests';

const after = (...actions: Action[]) => actions.reduce(requests, undefined) as RequestsState;

const failure: Action = {type: 'MY_TEAMS_FAILURE', error: 'offline'};

it('keeps the last error until a request succeeds', () => {
    expect(after(failure, {type: 'MY_TEAMS_REQUEST'}).teams.getMyTeams).toEqual({status: 'started', error: 'offline'});
    expect(after(failure, {type: 'MY_TEAMS_SUCCESS'}).teams.getMyTeams).toEqual({status: 'success', error: null});
});

it.each([
    [new Error('timeout'), 'Error: timeout'],
    [Object.assign(new Error('refused'), {intl: {id: 'x'}, status_code: 413}), {intl: {id: 'x'}, status_code: 413}],
    ['offline', 'offline'],
])('stores the error of a failed upload in a serializable form: %s', (error, kept) => {
    expect(after({type: 'UPLOAD_FILES_FAILURE', error}).files.uploadFiles).toEqual({status: 'failure', error: kept});
});

const log = (error: string): Action => ({type: 'LOG_ERROR', error, displayable: false});

it('lists errors, oldest first, until they are dismissed', () => {
    const logged = [log('a'), log('b')].reduce<ErrorEntry[]>(errors, []);
    expect(errors(logged, {type: 'DISMISS_ERROR', index: 0})).toMatchObject([{error: 'b'}]);
    expect(logged[0]?.date).toMatch(/^\w{3}, \d\d \w{3} \d{4} \d\d:\d\d:\d\d GMT$/);
});

it('forgets the oldest errors of a long outage', () => {
    const logged = Array.from({length: 1000}, (_, index) => log(`${index}`)).reduce<ErrorEntry[]>(errors, []);
    expect(logged.length).toBeLessThan(1000);
    expect(logged.at(-1)).toMatchObject({error: '999'});
});
