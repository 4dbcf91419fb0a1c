import {init} from '@/actions/live/connection';
import type {TestApp} from './test_app';

/** Lets an app hear of what happens on the server. Before the server's greeting, it would miss things. */
export async function connect({dispatch, events}: Pick<TestApp, 'dispatch' | 'events'>): Promise<void> {
    const greeting = new Promise(resolve => events.on('server_version_changed', resolve));
    dispatch(init());
    await greeting;
}
