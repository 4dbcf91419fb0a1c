/*
 * Tests voice calls from end to end, with several signed-in pages that share one app. The pages
 * start, join and leave calls as users do, while the tests change the other side directly through
 * app.chat and app.controls. What happened is read from the visible page and from the peer
 * connections and microphones recorded in it, which is why the recording begins before a call is
 * started. Media and server events arrive at their own pace, so most checks poll or wait.
 */
import type {Page} from 'playwright-core';
import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {removeFromCall} from '../server/chat/rules/calls';
import {leaveChannel} from '../server/chat/rules/channels/channel_members';
import {createChannel} from '../server/chat/rules/channels/channels';
import {createUser} from '../server/chat/rules/users/users';
import {PASSWORD} from '../server/sample/small';
import {startApp} from './support/app';
import {
    countVoices,
    type Devices,
    joinCall,
    listMicrophones,
    pressMute,
    recordDevices,
    startCall,
} from './support/calls';
import {coverPage} from './support/cover_page';
import {openChannel, waitForChannel} from './support/drawer';
import {showPage} from './support/show_page';

const app = await startApp({serviceWorkers: 'block'});

/** Signs in, records the peer connections and microphones that the page opens, and opens the channel Planning. */
async function enter(username: string, permissions = ['microphone']): Promise<Page> {
    const page = await app.signIn(username, {permissions});
    await recordDevices(page);
    await openChannel(page, 'Planning');
    return page;
}

test('participants hear each other, and see a shared screen, also when they join later', async () => {
    const ada = await enter('ada');
    await startCall(ada);
    await pressMute(ada);
    const ben = await enter('ben');
    await joinCall(ben);
    await pressMute(ben);
    // Two people are in the call and each counts one voice, so a participant's own voice is not
    // part of the count. Gil later counts two, those of Ada and Ben.
    await expect.poll(() => countVoices(ben)).toBe(1);
    await expect.poll(() => countVoices(ada)).toBe(1);

    await ben.evaluate(() => {
        const canvas = document.createElement('canvas');
        const pen = canvas.getContext('2d');
        // A captured canvas yields a new frame only when something is drawn. Without this timer,
        // Gil, who joins later, might get no picture.
        setInterval(() => pen?.fillRect(Math.random() * 100, 0, 10, 10), 50);
        const [screen] = canvas.captureStream(15).getTracks();
        // The track goes straight into the newest peer connection, so the test needs no dialog for
        // choosing a screen.
        (window as unknown as Devices).peers.at(-1)?.addTrack(screen as MediaStreamTrack);
    });
    // Without a microphone, people can still listen.
    const gil = await enter('gil', []);
    await joinCall(gil);
    const announced = ada.getByRole('log');
    await announced.getByText('Gil Tan joined the call').waitFor();
    await expect.poll(() => countVoices(gil)).toBe(2);
    await pressMute(gil);
    await gil.getByText('You can listen, but not speak').waitFor();
    await gil.getByRole('button', {name: 'OK'}).click();
    await gil.getByTestId('current_call_bar').getByRole('button').first().click();
    await gil.getByText('You are seeing Ben Ortiz screen').waitFor();
    // videoWidth stays 0 until the size of the incoming video is known, so a positive value shows
    // that media has arrived and not just that the element exists.
    const getWidth = () => gil.locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth);
    await expect.poll(getWidth).toBeGreaterThan(0);

    // Closes the page without leaving the call first. The others still have to be told, and the
    // shared screen has to go away.
    await ben.close();
    await announced.getByText('Ben Ortiz left the call').waitFor();
    await gil.getByText('You are seeing').waitFor({state: 'hidden'});
    await expect.poll(() => gil.getByTestId('users-list').innerText()).toBe('Ada Kern\nGil Tan');
    await gil.getByTestId('leave').click();
    await gil.getByTestId('join_call_bar').waitFor();
});

test('a call continues in other channels and in the background, and the microphone is released when it ends', async () => {
    const ada = await enter('ada');
    const bar = ada.getByTestId('current_call_bar');
    await startCall(ada);
    await pressMute(ada);
    await expect.poll(() => listMicrophones(ada)).toEqual(['on']);

    // Three lines make the text box higher, which makes it harder to keep the send button in view.
    // The banner below takes some more height.
    await ada.getByTestId('channel.post_draft.post.input').fill('one\ntwo\nthree');
    const send = ada.getByTestId('channel.post_draft.send_action.send.button');
    app.controls.changeConfig({EnableBanner: 'true', BannerText: 'The garden is open.'});
    await ada.getByText('The garden is open.').waitFor();
    // Measures the lower edge of the button in the window. At a height of 160, for example, it
    // must end above 160.
    const getEnd = () => send.evaluate(button => button.getBoundingClientRect().bottom);
    // The visible area of a zoomed page, and the one above an open keyboard in landscape.
    for (const [width, height] of [
        [320, 256],
        [780, 160],
    ] as const) {
        await ada.setViewportSize({width, height});
        await expect.poll(getEnd).toBeLessThan(height);
    }
    // In Safari, the keyboard covers the page.
    await ada.setViewportSize({width: 780, height: 390});
    // The visible part starts at 200 and is 160 high, so it ends at 200 + 160 = 360, the limit
    // that the next check uses.
    await coverPage(ada, 200, 160);
    await expect.poll(getEnd).toBeLessThan(360);
    await send.click();
    await ada.setViewportSize({width: 390, height: 844});
    // Makes the whole height of 844 visible again before the test goes on.
    await coverPage(ada, 0, 844);

    await openChannel(ada, 'Town Square');
    // Ben joins while Ada's page is hidden, so the new connection has to be made, and her voice
    // sent, from the background.
    await showPage(ada, 'hidden');
    const ben = await enter('ben');
    await joinCall(ben);
    await expect.poll(() => countVoices(ben)).toBe(1);
    await showPage(ada, 'visible');
    await bar.getByRole('button').first().click();
    await expect.poll(() => ada.getByTestId('users-list').innerText()).toBe('Ada Kern\nBen Ortiz');
    // Still a single entry: neither the change of channel nor the time in the background has ended
    // the microphone or opened a second one.
    expect(await listMicrophones(ada)).toEqual(['on']);
    await ada.getByTestId('leave').click();
    await expect.poll(() => listMicrophones(ada)).toEqual(['ended']);

    await openChannel(ada, 'Planning');
    await joinCall(ada);
    await pressMute(ada);
    // The list keeps ended microphones in the order in which they were opened. The second call has
    // opened a new one instead of using the first again.
    await expect.poll(() => listMicrophones(ada)).toEqual(['ended', 'on']);
    // The sockets are dropped only after the call is connected, so that this tests the loss of a
    // running call and not a failed start.
    await bar.getByText('Connecting').waitFor({state: 'hidden'});
    app.controls.dropSockets('ada');
    await ada.getByText('The connection to the call was lost.').waitFor();
    await ada.getByRole('button', {name: 'OK'}).click();
    // These two checks don't poll: by the time the message has been closed, the bar must be gone
    // and the microphone released.
    expect(await bar.count()).toBe(0);
    expect(await listMicrophones(ada)).toEqual(['ended', 'ended']);

    await joinCall(ada);
    await ada.getByRole('button', {name: 'More Options'}).click();
    await ada.getByText('Logout').click();
    await ada.locator('[name=username]').waitFor();
    // The third microphone was opened by joining alone, without a press on the mute button, and
    // logging out has to release it too.
    await expect.poll(() => listMicrophones(ada)).toEqual(['ended', 'ended', 'ended']);
});

test('says why the user is not heard, was muted, or is no longer in the call', async () => {
    const ada = await enter('ada');
    await startCall(ada);
    await pressMute(ada);
    await expect.poll(() => listMicrophones(ada)).toEqual(['on']);
    const connecting = ada.getByTestId('current_call_bar').getByText('Connecting');
    // The first "Connecting" has to be gone, or the wait after the simulated loss could be
    // satisfied by it.
    await connecting.waitFor({state: 'hidden'});
    const changeConnection = (connectionState: RTCPeerConnectionState) =>
        ada.evaluate(state => {
            const peer = (window as unknown as Devices).peers.at(-1) as RTCPeerConnection;
            // An own property hides the getter that the connection inherits. It has to be
            // configurable because the second call defines it again with another state.
            Object.defineProperty(peer, 'connectionState', {configurable: true, value: state});
            peer.dispatchEvent(new Event('connectionstatechange'));
        }, connectionState);
    await changeConnection('disconnected');
    await connecting.waitFor();
    await changeConnection('connected');
    await connecting.waitFor({state: 'hidden'});
    // Only the event is sent; the track itself isn't stopped. Calling stop() on a track would not
    // fire this event.
    await ada.evaluate(() => (window as unknown as Devices).microphones[0]?.dispatchEvent(new Event('ended')));
    await ada.getByText('The microphone is no longer available').waitFor();
    await ada.getByRole('button', {name: 'OK'}).click();

    // A second page of the same user. Joining there moves the call, and the first page says where
    // it went.
    const phone = await enter('ada');
    await joinCall(phone);
    await ada.getByText('on another device').waitFor();
    await phone.getByTestId('current_call_bar').getByRole('button').first().click();
    await phone.getByRole('button', {name: 'More', exact: true}).click();
    const panel = phone.getByText('Add participants');
    await panel.waitFor();
    // Happens while the panel for adding participants is open, so the end of the call has to close
    // that panel as well.
    removeFromCall(app.chat, byName(app.chat).channel('planning').id);
    await phone.getByText('The call has ended.').waitFor();
    await panel.waitFor({state: 'detached'});
    await phone.getByRole('button', {name: 'OK'}).click();

    await startCall(phone);
    // The page is hidden this time, and the message about the end has to appear all the same.
    await showPage(phone, 'hidden');
    removeFromCall(app.chat, byName(app.chat).channel('planning').id);
    await phone.getByText('The call has ended.').waitFor();

    const {channel, user} = byName(app.chat);
    const gil = await enter('gil');
    await startCall(gil);
    // Holds back the answer about the user's teams for a second. The message about the removal
    // must appear even with that answer late.
    app.controls.delay('GET /users/me/teams/members', 1000);
    leaveChannel(app.chat, user('gil'), channel('planning'), user('ada'));
    await gil.getByText('You were removed from the channel.').waitFor();
});

test('a call fails if the browser refuses the ICE servers, and needs none', async () => {
    const ada = await enter('ada');
    // The address has no scheme such as stun:, so the constructor of RTCPeerConnection throws. The
    // route reads this variable for each request, so setting it to null later changes the answer
    // without another route.
    let ICEServers: RTCIceServer[] | null = [{urls: 'nowhere'}];
    await ada.route('**/com.halvane.calls/config', route => route.fulfill({json: {ICEServers}}));
    await ada.getByTestId('channel.nav_bar.title').click();
    await ada.getByText('Start Call').click();
    await ada.getByText('Unable to connect to the voice call.', {exact: true}).waitFor();
    await ada.getByRole('button', {name: 'OK'}).click();
    // The microphone was already open when the connection failed, and it must not stay open.
    await expect.poll(() => listMicrophones(ada)).toEqual(['ended']);

    ICEServers = null;
    await startCall(ada);
});

test('says so if the network blocks the media of a call', async () => {
    const ada = await enter('ada');
    // Has to come before the call starts, so that the app sets its timer on the clock that the
    // test moves forward by 15 seconds.
    await ada.clock.install();
    app.chat.callAddress = '127.0.0.2';
    await ada.getByTestId('channel.nav_bar.title').click();
    await ada.getByText('Start Call').click();
    await ada.getByTestId('current_call_bar').getByText('Connecting').waitFor();
    await ada.clock.fastForward(15_000);
    await ada.getByText('This network may not allow calls.').waitFor();
    // The app is shared by the tests of this file, so the address is put back.
    app.chat.callAddress = undefined;
});

test('starts a call in a channel that was created a moment ago', async () => {
    const ada = await enter('ada');
    const {channel, user} = byName(app.chat);
    const {team_id} = channel('planning');
    // Ada's page is already open, so it has to learn of the channel while it runs.
    createChannel(app.chat, user('ada'), {team_id, type: 'O', name: 'attic', display_name: 'Attic'});
    await openChannel(ada, 'Attic');
    await startCall(ada);
});

test('starts a call in the first team of a new user', async () => {
    createUser(app.chat, {username: 'eva', password: PASSWORD});
    const page = await app.open();
    // The calls are loaded while the user has no channels.
    const loadsCalls = page.waitForResponse(/calls\/channels$/);
    await app.enter(page, 'eva');
    await loadsCalls;
    await page.getByRole('button', {name: 'Alpha'}).click();
    await waitForChannel(page, 'Town Square');
    await startCall(page);
});
