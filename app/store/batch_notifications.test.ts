/*
 * Dispatches server-like batches and a user's action to a wrapped real store and counts the calls
 * of one listener. The steps build on each other, because the throttle and the count carry over.
 */
import {legacy_createStore as createStore} from 'redux';
import {expect, it, vi} from 'vitest';
import {batchActions} from './actions';
import {batchNotifications} from './batch_notifications';
import {initialState} from './initial_state';
import {rootReducer} from './reducers';

it('throttles notifications about server events, but not those about actions of the user', async () => {
    const store = batchNotifications(createStore(rootReducer, initialState));
    const listener = vi.fn();
    store.subscribe(listener);
    const receive = (status: string) =>
        store.dispatch(batchActions([{type: 'RECEIVED_STATUSES', data: [{user_id: 'ann', status}]}], 'event', true));

    receive('away');
    expect(listener).toHaveBeenCalledTimes(1);
    receive('dnd');
    receive('online');
    expect(store.getState().entities.users.statuses.get('ann')).toBe('online');
    expect(listener).toHaveBeenCalledTimes(1);
    await expect.poll(() => listener.mock.calls.length).toBe(2);

    // This batch still waits for the throttle, so the immediate notification about the draft
    // covers both changes: 3 calls, not 4.
    receive('away');
    store.dispatch({type: 'SEARCH_DRAFT_CHANGED', text: 'plan'});
    expect(listener).toHaveBeenCalledTimes(3);
    // The same text leaves the state as it is, so nobody is notified.
    store.dispatch({type: 'SEARCH_DRAFT_CHANGED', text: 'plan'});
    expect(listener).toHaveBeenCalledTimes(3);
});
