/*
 * Checks which text an error alert shows, and that a question left without an answer counts as a
 * no. The tests read the alert from the `alerts` queue instead of rendering it.
 */
import {afterEach, expect, it} from 'vitest';
import {ServerRequestError} from '@/model/server_error';
import {alerts, closeAlertsOfUser} from '@/navigation/alert';
import {initialState} from '@/store/initial_state';
import {StoreHolder} from '@/store/store_holder';
import {alertErrorWithFallback, ask} from './alerts';

// The queue is shared, and `first` would otherwise return the alert of the test before.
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

it.each<[string, () => void]>([
    ['turns away from a question', () => alerts.first()?.item.onDismiss?.()],
    ['is signed out during a question', closeAlertsOfUser],
])('takes it for a no when the user %s', async (_, leave) => {
    // `ask` translates its texts with the language settings in the global store, so one has to be
    // there.
    Object.assign(StoreHolder, {store: {getState: () => initialState}});
    const answer = ask({
        title: 'permalink.show_dialog_warn.title',
        text: 'permalink.show_dialog_warn.description',
        accept: 'permalink.show_dialog_warn.join',
        decline: 'permalink.show_dialog_warn.cancel',
        values: {channel: 'Cellar'},
    });
    expect(alerts.first()?.item.text).toContain('"Cellar"');
    leave();
    // Without a handler for leaving, this promise would stay pending and the test would time out.
    expect(await answer).toBe(false);
});
