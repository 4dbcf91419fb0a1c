/*
 * Takes two signed-in users of one app through a link, a call and a shared picture in a single
 * test. The steps build on each other: the post has to exist before both pages look for its link,
 * and nothing ends the call before the picture is sent.
 */
import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {createPost} from '../server/chat/rules/posts/posts';
import {startApp} from './support/app';
import {countVoices, joinCall, pressMute, recordDevices, startCall} from './support/calls';
import {waitForChannel} from './support/drawer';
import {PICTURE, share} from './support/share';

const app = await startApp({isServerElsewhere: true});

test('two people share a picture, follow a link and hear each other on a chat server with another address', async () => {
    const {channel, user} = byName(app.chat);
    const {SiteURL} = app.chat.db.config;
    // Set before the sign-ins below, so that both pages start with this address in the config.
    app.controls.changeConfig({WebsocketURL: 'wss://sockets.example.test'});
    const message = `See [the plan](${SiteURL}/alpha/channels/planning).`;
    createPost(app.chat, user('ben'), {channel_id: channel('town-square').id, message});
    const [ada, ben] = await Promise.all(
        ['ada', 'ben'].map(async name => {
            const page = await app.signIn(name, {permissions: ['microphone']});
            await recordDevices(page);
            await page.getByRole('link', {name: 'the plan'}).click();
            await waitForChannel(page, 'Planning');
            return page;
        }),
    );
    // An array from map has no fixed length for the type checker, so this narrows both pages for
    // the calls below.
    if (!ada || !ben) {
        throw new Error('Nobody has signed in.');
    }
    await startCall(ada);
    await pressMute(ada);
    await joinCall(ben);
    // Polled, because the voice may arrive some time after Ben has joined.
    await expect.poll(() => countVoices(ben)).toBe(1);

    await share(ada, 'From the lake', PICTURE);
    await ada.getByRole('button', {name: 'Send'}).click();
    await ben.getByRole('button', {name: 'lake.png'}).click();
    await ben.getByRole('img', {name: 'lake.png'}).waitFor();
});
