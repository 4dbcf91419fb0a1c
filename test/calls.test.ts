import type {Page} from 'playwright-core';
import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {createChannel} from '../server/chat/rules/channels/channels';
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
import {openChannel} from './support/drawer';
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
    await expect.poll(() => countVoices(ben)).toBe(1);
    await expect.poll(() => countVoices(ada)).toBe(1);

    await ben.evaluate(() => {
        const canvas = document.createElement('canvas');
        const pen = canvas.getContext('2d');
        setInterval(() => pen?.fillRect(Math.random() * 100, 0, 10, 10), 50);
        const [screen] = canvas.captureStream(15).getTracks();
        (window as unknown as Devices).peers.at(-1)?.addTrack(screen as MediaStreamTrack);
    });
    // Without a microphone, people can still listen.
    const gil = await enter('gil', []);
    await joinCall(gil);
    await expect.poll(() => countVoices(gil)).toBe(2);
    await pressMute(gil);
    await gil.getByText('You can listen, but not speak').waitFor();
    await gil.getByRole('button', {name: 'OK'}).click();
    await gil.getByTestId('current_call_bar').getByRole('button').first().click();
    await gil.getByText('You are seeing Ben Ortiz screen').waitFor();
    const getWidth = () => gil.locator('video').evaluate((video: HTMLVideoElement) => video.videoWidth);
    await expect.poll(getWidth).toBeGreaterThan(0);

    await ben.close();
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
    await openChannel(ada, 'Town Square');
    await showPage(ada, 'hidden');
    const ben = await enter('ben');
    await joinCall(ben);
    await expect.poll(() => countVoices(ben)).toBe(1);
    await showPage(ada, 'visible');
    await bar.getByRole('button').first().click();
    await expect.poll(() => ada.getByTestId('users-list').innerText()).toBe('Ada Kern\nBen Ortiz');
    expect(await listMicrophones(ada)).toEqual(['on']);
    await ada.getByTestId('leave').click();
    await expect.poll(() => listMicrophones(ada)).toEqual(['ended']);

    await openChannel(ada, 'Planning');
    await joinCall(ada);
    await pressMute(ada);
    await expect.poll(() => listMicrophones(ada)).toEqual(['ended', 'on']);
    app.controls.dropSockets('ada');
    await ada.getByText('The call has ended.').waitFor();
    await ada.getByRole('button', {name: 'OK'}).click();
    expect(await bar.count()).toBe(0);
    expect(await listMicrophones(ada)).toEqual(['ended', 'ended']);

    await joinCall(ada);
    await ada.getByRole('button', {name: 'More Options'}).click();
    await ada.getByText('Logout').click();
    await ada.locator('[name=username]').waitFor();
    await expect.poll(() => listMicrophones(ada)).toEqual(['ended', 'ended', 'ended']);
});

test('starts a call in a channel that was created a moment ago', async () => {
    const ada = await enter('ada');
    const {channel, user} = byName(app.chat);
    const {team_id} = channel('planning');
    createChannel(app.chat, user('ada'), {team_id, type: 'O', name: 'attic', display_name: 'Attic'});
    await openChannel(ada, 'Attic');
    await startCall(ada);
});
