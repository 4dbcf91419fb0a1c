/*
 * Runs keepConnected in signed-in apps against a test chat, whose controls refuse sockets, hold
 * answers or make requests fail. The network and the visibility of the page are plain objects put
 * in place of the browser's globals, and tests change them and fire the matching events. These
 * objects and the chat are shared by the tests, so each one has to leave the app visible, unlocked
 * and online for the next. Results are read from the store, either at once or by waiting with
 * until.
 */
import {setCovered} from '@platform/app_state';
import {afterEach, beforeEach, expect, it, vi} from 'vitest';
import {handleSelectChannel} from '@/actions/channels/switch_channel';
import {logout} from '@/actions/session/logout';
import {General} from '@/model/general';
import {getUnreadChannelIds} from '@/store/selectors/channels/unread_counts';
import {getStatusForUserId} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import {byName} from '../../../server/chat/by_name';
import {startChat} from '../../../test/support/chat';
import {openTeam} from '../../../test/support/open_team';
import {keepConnected} from './keep_connected';

const {chat, controls, signIn} = await startChat();
const ada = byName(chat).user('ada');
const isConnected = ({websocket}: GlobalState) => websocket.connected;

/** The device's network and the app's visibility, which the browser reports by events. */
const browser = Object.assign(new EventTarget(), {visibilityState: 'visible', cookie: ''});
const network = {onLine: true};

const showApp = (isVisible: boolean) => {
    // The event carries no state of its own, so the new value must be there before listeners are
    // told.
    browser.visibilityState = isVisible ? 'visible' : 'hidden';
    browser.dispatchEvent(new Event('visibilitychange'));
};

beforeEach(() => {
    // Only intervals are faked, so the pings and the liveness checks move when a test advances the
    // clock. Timeouts stay real, including the one behind requestAnimationFrame below.
    vi.useFakeTimers({toFake: ['setInterval', 'clearInterval']});
    vi.stubGlobal('navigator', network);
    vi.stubGlobal('document', browser);
    vi.stubGlobal('window', browser);
    vi.stubGlobal('requestAnimationFrame', setTimeout);
    // Code that calls the bare global functions has to reach the same target on which the tests
    // fire their events, hence the binding.
    vi.stubGlobal('addEventListener', browser.addEventListener.bind(browser));
    vi.stubGlobal('removeEventListener', browser.removeEventListener.bind(browser));
});

afterEach(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
});

it.each<[string, (isUsable: boolean) => void]>([
    [
        'offline',
        isOnline => {
            network.onLine = isOnline;
            browser.dispatchEvent(new Event(isOnline ? 'online' : 'offline'));
        },
    ],
    ['in the background', showApp],
    ['locked', isUnlocked => setCovered(!isUnlocked)],
])('disconnects while the app is %s', async (_state, setUsable) => {
    const app = await signIn('ada');
    const stop = keepConnected(app.dispatch);
    await app.until(isConnected);
    setUsable(false);
    // There is no waiting here on purpose: the connection must be closed and the status offline by
    // the time the change has been reported.
    expect(isConnected(app.getState())).toBe(false);
    expect(getStatusForUserId(app.getState(), ada.id)).toBe(General.OFFLINE);
    setUsable(true);
    await app.until(isConnected);
    stop();
    expect(isConnected(app.getState())).toBe(false);
});

it('reconnects after repeated failures when the server responds to a ping', async () => {
    const app = await signIn('ada');
    controls.refuseSockets(true);
    const stop = keepConnected(app.dispatch);
    // The limit is three failures and the check is for more than that, so the fourth is the first
    // to end the attempts and start the pings.
    await app.until(state => state.requests.general.websocket.error === 4);
    controls.refuseSockets(false);
    controls.fail('GET /system/ping', 503);
    // The first ping comes after 5000 ms and gets the 503, so the app stays disconnected although
    // sockets are accepted again. The second, at 10,000 ms, succeeds and leads to a new
    // connection.
    await vi.advanceTimersByTimeAsync(5000);
    expect(isConnected(app.getState())).toBe(false);
    await vi.advanceTimersByTimeAsync(5000);
    await app.until(isConnected);
    stop();
});

it('does not connect for a main screen that opens while the user is being signed out', async () => {
    const app = await signIn('ada');
    const onConnecting = vi.fn();
    app.webSocket.setConnectingCallback(onConnecting);
    await app.dispatch(logout());
    // Connecting is tried within the call itself, so stopping at once does not hide an attempt.
    // With the session gone, connect returns before it opens anything.
    keepConnected(app.dispatch)();
    expect(onConnecting).not.toHaveBeenCalled();
});

it.each([
    ['first', 0],
    ['last', 1],
])('stays connected when one main screen replaces another, and the one that opened %s closes', async (_name, index) => {
    const app = await signIn('ada');
    const stops = [keepConnected(app.dispatch), keepConnected(app.dispatch)];
    await app.until(isConnected);
    // splice takes out the stop function and calls it, so the one left is at index 0 in both
    // cases. The count of users falls from two to one here, and to zero with the next call.
    stops.splice(index, 1)[0]?.();
    expect(isConnected(app.getState())).toBe(true);
    stops[0]?.();
    expect(isConnected(app.getState())).toBe(false);
});

it('reads a channel that was loaded in the background only when the user returns', async () => {
    const app = await openTeam({signIn}, 'ada');
    const planning = app.idOf('planning');
    const isUnread = (state: GlobalState) => getUnreadChannelIds(state).includes(planning);
    // Holding the answer back lets the app go into the background between the request for the
    // posts and their arrival.
    controls.hold('GET /channels/:id/posts');
    await app.dispatch(handleSelectChannel(planning));
    showApp(false);
    controls.release('GET /channels/:id/posts');
    await app.settle();
    expect(isUnread(app.getState())).toBe(true);
    showApp(true);
    const stop = keepConnected(app.dispatch);
    await app.until(state => !isUnread(state));
    stop();
});
