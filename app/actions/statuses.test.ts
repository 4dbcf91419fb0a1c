/*
 * Runs status actions in signed-in test apps on one shared chat server and counts the requests
 * through spies on `getStatusesByIds`. One test covers the batching of single ids, the other the
 * periodic requests, whose interval runs on a fake clock.
 */
import {afterEach, expect, test, vi} from 'vitest';
import {General} from '@/store/constants/general';
import {startChat} from '../../test/support/chat';
import {
    getStatusesByIdsBatchedDebounced,
    setCurrentUserStatusOffline,
    startPeriodicStatusUpdates,
    stopPeriodicStatusUpdates,
} from './statuses';

const chat = await startChat();

afterEach(() => {
    vi.useRealTimers();
});

test('pictures that appear together cause one request, each app its own', async () => {
    const [ada, ben] = [await chat.signIn('ada'), await chat.signIn('ben')];
    const [a = '', b = '', c = ''] = chat.chat.db.users.keys();
    const asked = [ada, ben].map(app => vi.spyOn(app.client, 'getStatusesByIds'));
    // The repeated id must not be asked for twice: a, b, a becomes the one request [a, b].
    for (const id of [a, b, a]) {
        ada.dispatch(getStatusesByIdsBatchedDebounced(id));
    }
    ben.dispatch(getStatusesByIdsBatchedDebounced(c));
    await ada.until(state => state.entities.users.statuses.has(b));
    await ben.until(state => state.entities.users.statuses.has(c));
    // The first batch is answered by now, so c needs a request of its own.
    ada.dispatch(getStatusesByIdsBatchedDebounced(c));
    await ada.until(state => state.entities.users.statuses.has(c));
    expect(asked.map(({mock}) => mock.calls)).toEqual([[[[a, b]], [[c]]], [[[c]]]]);
});

test('known statuses are asked for again and again, by one timer', async () => {
    const ada = await chat.signIn('ada');
    const ask = vi.spyOn(ada.client, 'getStatusesByIds');
    // Only the interval functions are faked, so other timers still run in real time.
    vi.useFakeTimers({toFake: ['setInterval', 'clearInterval']});
    ada.dispatch(startPeriodicStatusUpdates(true));
    expect(ask).not.toHaveBeenCalled();

    ada.dispatch(setCurrentUserStatusOffline());
    // A second start must not add a timer: two intervals then bring 2 requests, not 4.
    ada.dispatch(startPeriodicStatusUpdates());
    vi.advanceTimersByTime(2 * General.STATUS_INTERVAL);
    expect(ask).toHaveBeenCalledTimes(2);
    ada.dispatch(stopPeriodicStatusUpdates());
    vi.advanceTimersByTime(2 * General.STATUS_INTERVAL);
    expect(ask).toHaveBeenCalledTimes(2);
});
