import {afterEach, expect, it} from 'vitest';
import {ServerRequestError} from '@/model/server_error';
import {alerts} from '@/navigation/alert';
import {alertErrorIfInvalidPermissions, alertErrorWithFallback} from './alerts';

afterEach(alerts.removeFirst);

const unreached = new ServerRequestError('', {message: 'Invalid response', url: '', details: new TypeError()});

it.each([
    ['Refused', {message: 'Refused'}],
    ['ours', {message: 'Network request failed'}],
    ['ours', unreached],
    ['ours', undefined],
])('says %j of the error %j', (text, error) => {
    alertErrorWithFallback(() => 'ours', error, 'mobile.join_channel.error');
    expect(alerts.first()?.item).toMatchObject({title: '', text});
});

it.each([
    ['No', [{data: true}, {error: {message: 'Gone', status_code: 404}}, {error: {message: 'No', status_code: 403}}]],
    ['No', {error: {message: 'No', status_code: 403}}],
    [undefined, [{data: true}]],
])('tells of a missing permission: %j', (title, results) => {
    alertErrorIfInvalidPermissions(results);
    expect(alerts.first()?.item.title).toBe(title);
});
