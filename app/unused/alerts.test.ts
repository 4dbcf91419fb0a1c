import {afterEach, expect, it} from 'vitest';
import {alerts} from '@/navigation/alert';
import {alertErrorIfInvalidPermissions} from './alerts';

afterEach(alerts.removeFirst);

it.each([
    ['No', [{data: true}, {error: {message: 'Gone', status_code: 404}}, {error: {message: 'No', status_code: 403}}]],
    ['No', {error: {message: 'No', status_code: 403}}],
    [undefined, [{data: true}]],
])('shows the error %j for a missing permission in %j', (title, results) => {
    alertErrorIfInvalidPermissions(results);
    expect(alerts.first()?.item.title).toBe(title);
});
