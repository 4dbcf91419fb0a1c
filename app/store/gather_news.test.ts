import {legacy_createStore as createStore} from 'redux';
import {expect, it, vi} from 'vitest';
import {batchActions} from './actions';
import {gatherNews} from './gather_news';
import {initialState} from './initial_state';
import {rootReducer} from './reducers';

it('tells of what arrives together once, and at once of what the user does', async () => {
    const store = gatherNews(createStore(rootReducer, initialState));
    const listener = vi.fn();
    store.subscribe(listener);
    const arrive = (status: string) =>
        store.dispatch(batchActions([{type: 'RECEIVED_STATUSES', data: [{user_id: 'ann', status}]}], 'news', true));

    arrive('away');
    arrive('online');
    expect(store.getState().entities.users.statuses.get('ann')).toBe('online');
    expect(listener).not.toHaveBeenCalled();
    await expect.poll(() => listener.mock.calls.length).toBe(1);

    arrive('away');
    store.dispatch({type: 'SEARCH_DRAFT_CHANGED', text: 'plan'});
    expect(listener).toHaveBeenCalledTimes(2);
    store.dispatch({type: 'SEARCH_DRAFT_CHANGED', text: 'plan'});
    expect(listener).toHaveBeenCalledTimes(2);
});
