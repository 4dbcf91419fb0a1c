/*
 * Counts the calls of one subscriber while batches that can wait and single actions change the
 * state of a gathered store.
 */
import {legacy_createStore as createStore} from 'redux';
import {expect, it, vi} from 'vitest';
import {batchActions} from './actions';
import {gatherNews} from './gather_news';
import {initialState} from './initial_state';
import {rootReducer} from './reducers';

it('tells at once of what arrives alone and of what the user does, and once of all that follows', async () => {
    const store = gatherNews(createStore(rootReducer, initialState));
    const listener = vi.fn();
    store.subscribe(listener);
    const arrive = (status: string) =>
        store.dispatch(batchActions([{type: 'RECEIVED_STATUSES', data: [{user_id: 'ann', status}]}], 'news', true));

    arrive('away');
    expect(listener).toHaveBeenCalledTimes(1);
    arrive('dnd');
    arrive('online');
    // The state is already current while the subscriber still waits for its second call.
    expect(store.getState().entities.users.statuses.get('ann')).toBe('online');
    expect(listener).toHaveBeenCalledTimes(1);
    await expect.poll(() => listener.mock.calls.length).toBe(2);

    // This batch is still held back when the draft changes, and one call covers both: 3, not 4.
    // The same text again leaves the state as it is, so nobody is called.
    arrive('away');
    store.dispatch({type: 'SEARCH_DRAFT_CHANGED', text: 'plan'});
    expect(listener).toHaveBeenCalledTimes(3);
    store.dispatch({type: 'SEARCH_DRAFT_CHANGED', text: 'plan'});
    expect(listener).toHaveBeenCalledTimes(3);
});
