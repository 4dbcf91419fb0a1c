/*
 * Runs the status actions in apps that are signed in to one shared test chat, and checks what ends
 * up in each app's store and how often its client was asked. Client methods are spied on per app,
 * while `chat.controls` delays or truncates single answers. Much of the work goes on after a
 * dispatch has returned, so several tests wait with `until` for the store to change.
 */
import {afterEach, expect, test, vi} from 'vitest';
import {General} from '@/model/general';
import {getCurrentUserId} from '@/store/selectors/current';
import {getStatusForUserId} from '@/store/selectors/users/users';
import {startChat} from '../../../test/support/chat';
import {
    getStatusesByIds,
    getStatusesByIdsBatchedDebounced,
    setCurrentUserStatusOffline,
    setStatus,
    startPeriodicStatusUpdates,
    stopPeriodicStatusUpdates,
} from './statuses';

const chat = await startChat();

afterEach(() => {
    // One test fakes the interval functions, and the others need real ones.
    vi.useRealTimers();
});

test('batches the status requests of many pictures, separately for each app', async () => {
    const [ada, ben] = [await chat.signIn('ada'), await chat.signIn('ben')];
    const [a = '', b = '', c = ''] = chat.chat.db.users.keys();
    const asked = [ada, ben].map(app => vi.spyOn(app.client, 'getStatusesByIds'));
    // The repeated `a` is sent once, as the batch collects ids in a set.
    for (const id of [a, b, a]) {
        ada.dispatch(getStatusesByIdsBatchedDebounced(id));
    }
    ben.dispatch(getStatusesByIdsBatchedDebounced(c));
    // The first batch must have ended before `c` is asked for, or `c` could join it and the second
    // call would be missing.
    await ada.until(state => state.entities.users.statuses.has(b));
    await ben.until(state => state.entities.users.statuses.has(c));
    ada.dispatch(getStatusesByIdsBatchedDebounced(c));
    await ada.until(state => state.entities.users.statuses.has(c));
    expect(asked.map(({mock}) => mock.calls)).toEqual([[[[a, b]], [[c]]], [[[c]]]]);
});

test('repeats a status request whose response got lost', async () => {
    const ada = await chat.signIn('ada');
    const [, ben = ''] = chat.chat.db.users.keys();
    chat.controls.truncateAnswer('POST /users/status/ids');
    ada.dispatch(getStatusesByIdsBatchedDebounced(ben));
    await ada.until(state => state.entities.users.statuses.has(ben));

    // The first request after the app has returned from the background often fails.
    ada.dispatch({type: 'RECEIVED_STATUS', data: {user_id: ben, status: 'outdated'}});
    chat.controls.truncateAnswer('POST /users/status/ids');
    ada.dispatch(startPeriodicStatusUpdates(true));
    await ada.until(state => getStatusForUserId(state, ben) !== 'outdated');
    ada.dispatch(stopPeriodicStatusUpdates());
});

test('polls stored statuses with a single timer', async () => {
    const ada = await chat.signIn('ada');
    const ask = vi.spyOn(ada.client, 'getStatusesByIds');
    // Timers other than intervals stay real.
    vi.useFakeTimers({toFake: ['setInterval', 'clearInterval']});
    ada.dispatch(startPeriodicStatusUpdates(true));
    // No status is stored yet, so even the immediate poll has no ids to ask for.
    expect(ask).not.toHaveBeenCalled();

    // Stores one status, which gives the polls an id to request.
    ada.dispatch(setCurrentUserStatusOffline());
    ada.dispatch(startPeriodicStatusUpdates());
    // Two intervals pass. The second start has cleared the first timer, so there are 2 requests,
    // where two running timers would send 4.
    vi.advanceTimersByTime(2 * General.STATUS_INTERVAL);
    expect(ask).toHaveBeenCalledTimes(2);
    ada.dispatch(stopPeriodicStatusUpdates());
    vi.advanceTimersByTime(2 * General.STATUS_INTERVAL);
    expect(ask).toHaveBeenCalledTimes(2);
});

test('keeps the last chosen status when earlier requests end later', async () => {
    const ada = await chat.signIn('ada');
    const id = getCurrentUserId(ada.getState());
    const choose = (status: string) => ada.dispatch(setStatus({user_id: id, status}));
    const getStatus = () => getStatusForUserId(ada.getState(), id);
    chat.controls.delay('PUT /users/:id/status', 50);
    // Both requests go through the `status` queue, and each stores its status when it has ended,
    // so `online` is stored last.
    await Promise.all([choose('away'), choose('online')]);
    expect(getStatus()).toBe('online');

    const {getStatusesByIds: ask} = ada.client;
    // Changes the status after the server has answered, but before the action sees the answer. The
    // stored entry then differs from the one before the request, so the answer's `online` is
    // dropped.
    vi.spyOn(ada.client, 'getStatusesByIds').mockImplementation(async ids => {
        const answer = await ask(ids);
        await choose('dnd');
        return answer;
    });
    await ada.dispatch(getStatusesByIds([id]));
    expect(getStatus()).toBe('dnd');
});
