/*
 * Uses the app as people do who zoom in, enlarge the text, or depend on a keyboard or a screen
 * reader. Each test prepares the server's data, brings the page into one such condition, and
 * checks that controls can still be reached or that text isn't cut off. `activeScreen` ties the
 * searches to one screen, since several can be on the page at once. Gestures come from
 * `createTouch`, while changes of the viewport stand for rotation and browser zoom.
 */
import {expect, test} from 'vitest';
import type {ScreenId} from '@/navigation/screens';
import {byName} from '../server/chat/by_name';
import {createPost} from '../server/chat/rules/posts/posts';
import {addReaction} from '../server/chat/rules/posts/reactions';
import {startApp} from './support/app';
import {openChannel, openDrawer} from './support/drawer';
import {activeScreen, openScreen} from './support/open_screen';
import {createTouch} from './support/touch';

const app = await startApp({serviceWorkers: 'block'});

test('two fingers zoom the channel and a menu, and one finger then moves the view', async () => {
    const page = await app.signIn('ada');
    const move = await createTouch(page);
    const getView = () => page.evaluate(() => ({scale: visualViewport?.scale, left: visualViewport?.offsetLeft}));
    const zoom = async () => {
        // The fingers move from 190 to 350 pixels apart, which is a factor of about 1.8 and so
        // clearly above the 1.5 expected below.
        await move([100, 400, 20, 400], [290, 400, 370, 400]);
        await expect.poll(async () => (await getView()).scale).toBeGreaterThan(1.5);
    };
    await zoom();
    // Opens the drawer in a page that isn't zoomed. How far the view moves depends on the scale.
    const moveRight = async () => {
        await move([10, 400, 300, 400]);
        return getView();
    };
    // Each poll swipes again, until the view has reached the left edge. None of these swipes may
    // open the drawer.
    await expect.poll(moveRight).toMatchObject({left: 0});
    expect(await activeScreen(page, 'MainSidebar').count()).toBe(0);

    await page.reload();
    await openDrawer(page);
    // A trial tap only checks that the entry could be tapped. It waits until the drawer has
    // stopped moving, so that the zoom starts on a menu at rest.
    await activeScreen(page, 'MainSidebar').getByText('Planning').tap({trial: true});
    await zoom();
});

test('buttons close menus and sheets, and open what else needs a long press', async () => {
    const {channel, user} = byName(app.chat);
    const post = createPost(app.chat, user('ben'), {
        channel_id: channel('town-square').id,
        message: 'The key is here.',
    });
    // Gives the message a reaction, whose list is opened further down.
    addReaction(app.chat, user('ben'), post, 'cake');
    const page = await app.signIn('ada');
    await openDrawer(page);
    await page.getByRole('button', {name: 'Close menu'}).tap();
    await activeScreen(page, 'Channel').waitFor();

    const message = page.getByRole('article').filter({hasText: 'The key is here.'});
    // Screen readers press the centre of a button that nobody sees.
    await message.getByRole('button', {name: 'Message options'}).tap();
    const options = activeScreen(page, 'PostOptions');
    await options.getByText('Delete').waitFor();
    // Turns the screen to landscape while the menu is open.
    await page.setViewportSize({width: 844, height: 390});
    // The menu adapts to the rotation, so that all options can be reached.
    await options.getByText('Delete').tap({trial: true});
    await page.setViewportSize({width: 390, height: 844});
    await options.getByRole('button', {name: 'Close'}).tap();
    await activeScreen(page, 'Channel').waitFor();

    // Names match by substring unless `exact` is set.
    await message.getByRole('button', {name: 'Reactions', exact: true}).tap();
    await activeScreen(page, 'ReactionList').getByText('@ben').waitFor();
    await page.keyboard.press('Escape');

    // The browser moves a tap to the nearest button, but not to one that nobody sees.
    await message.tap({position: {x: 5, y: 5}});
    await activeScreen(page, 'Thread').waitFor();
});

test('the keyboard reaches all channels after the page was zoomed in', async () => {
    const page = await app.signIn('ada');
    await openDrawer(page);
    const channels = activeScreen(page, 'MainSidebar');
    await channels.getByText('Ben Ortiz', {exact: true}).waitFor();
    // Browser zoom leaves a page fewer CSS pixels. A window of 1280 by 1024 at 400%, for example,
    // has 320 by 256 left.
    await page.setViewportSize({width: 320, height: 256});
    // Moves the focus one step per poll and returns the text of the focused element, or an empty
    // list while the focus is outside the drawer.
    const pressTab = async () => {
        await page.keyboard.press('Tab');
        return channels.locator(':focus').allTextContents();
    };
    await expect.poll(pressTab).toEqual(['Ben Ortiz']);
});

test('large text cuts off no title beside a button, and no name beside another one', async () => {
    const {channel, user} = byName(app.chat);
    const post = createPost(app.chat, user('ben'), {channel_id: channel('planning').id, message: 'Here it is.'});
    addReaction(app.chat, user('ben'), post, 'cake');
    const page = await app.signIn('ada', {viewport: {width: 320, height: 640}});
    const session = await page.context().newCDPSession(page);
    // Doubles the usual default of 16 pixels. The command belongs to Chromium's DevTools protocol,
    // hence the session.
    await session.send('Page.setFontSizes', {fontSizes: {standard: 32}});
    await openChannel(page, 'Planning');
    // Content larger than its box counts as cut off, such as text 230 pixels wide in a box of 200.
    // It returns the texts, so that a failure names them.
    const findCutOff = (name: ScreenId, selector: string) =>
        activeScreen(page, name)
            .locator(selector)
            .evaluateAll(texts =>
                texts
                    .filter(text => text.scrollWidth > text.clientWidth || text.scrollHeight > text.clientHeight)
                    .map(text => text.textContent),
            );
    await openScreen(page, 'ReactionList');
    // `evaluateAll` doesn't wait for elements. Without this line, an empty list would pass as a
    // list with nothing cut off.
    await activeScreen(page, 'ReactionList').getByText('Ben Ortiz').waitFor();
    expect(await findCutOff('ReactionList', '.line')).toEqual([]);
    await openScreen(page, 'ChannelMembers');
    expect(await findCutOff('ChannelMembers', 'h1')).toEqual([]);
});
