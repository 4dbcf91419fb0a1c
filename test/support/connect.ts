import {keepConnected} from '@/actions/live/keep_connected';
import type {TestApp} from './test_app';

/** Keeps an app connected by websocket, and waits for the first "hello" event. Events before it would be missed. */
export async function connect({dispatch, events}: Pick<TestApp, 'dispatch' | 'events'>): Promise<void> {
    const hello = new Promise(resolve => events.on('server_version_changed', resolve));
    keepConnected(dispatch);
    await hello;
}
