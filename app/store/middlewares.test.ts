/*
 * Checks what a configured store returns or throws for a thunk, and what the restore middleware
 * passes on when its clean-up fails.
 */
import {expect, it} from 'vitest';
import {ServerRequestError} from '@/model/server_error';
import type {Services} from '@/services';
import {Emitter} from '@/utils/emitter';
import {initialState} from './initial_state';
import {rehydrateCleanupMiddleware} from './middlewares';
import {createKeyValueStorageAdapter} from './persistence/storage_adapter';
import type {GlobalState} from './state';
import {configureStore} from './store';

it('returns errors from the server as the result of a thunk, and throws all others', async () => {
    const {store} = configureStore(await createKeyValueStorageAdapter('middlewares'), {
        events: new Emitter(),
    } as Services);
    const refusal = new ServerRequestError('https://chat.example', {url: 'https://chat.example/api/v4/users/me'});
    const fault = new TypeError('x is undefined');

    // A result that is no promise comes back as it is, not wrapped in one.
    expect(store.dispatch(() => 5)).toBe(5);
    await expect(store.dispatch(async () => 'done')).resolves.toBe('done');
    await expect(store.dispatch(() => Promise.reject(refusal))).resolves.toEqual({error: refusal});
    await expect(store.dispatch(() => Promise.reject(fault))).rejects.toBe(fault);
});

it('restores a state unchanged if the clean-up fails', () => {
    const {entities, views} = initialState;
    // `cleanUpPosts` reads `search.results`, which throws without this slice.
    const broken = {...entities, search: undefined} as unknown as GlobalState['entities'];
    const store = {getState: () => initialState, dispatch: () => undefined as never};
    // The next handler returns its action, so `restore` gives back what was passed on. The payload
    // still gets the app's version, and `toMatchObject` ignores keys that aren't listed, such as
    // `views`.
    const restore = rehydrateCleanupMiddleware(store)(action => action);
    expect(restore({type: 'persist/RESTORE', payload: {entities: broken, views}})).toMatchObject({
        payload: {entities: broken, app: {version: expect.any(String)}},
    });
});
