/*
 * Follows users through joining and losing teams and channels, and checks which screen the app
 * shows next. The page acts for one user, while direct calls to the server's rules play the part
 * of the others, whose changes must reach the open page without a reload. The steps of a test
 * build on each other: the teams, channels and memberships that one step leaves behind are what
 * the next one starts from. Waiting for a channel after a change therefore also makes sure that
 * the page is ready for the next change.
 */
import {expect, test} from 'vitest';
import {byName} from '../server/chat/by_name';
import {joinChannel, leaveChannel} from '../server/chat/rules/channels/channel_members';
import {archiveChannel, createChannel, restoreChannel} from '../server/chat/rules/channels/channels';
import {createPost} from '../server/chat/rules/posts/posts';
import {createTeam, updateTeam} from '../server/chat/rules/teams';
import {startApp} from './support/app';
import {doubleClick} from './support/double_click';
import {openChannel, openDrawer, waitForChannel} from './support/drawer';

/**
 * One chat serves both tests, so the second one starts with the teams and channels that the first
 * one has created.
 */
const app = await startApp({serviceWorkers: 'block'});
const {channel, team, user} = byName(app.chat);

test('joins a team and a channel, starts a group channel, and leaves a channel when the user is removed', async () => {
    const ada = user('ada');
    // Ada creates the teams before Ben signs in, and he is a member of neither, so both are
    // offered to him.
    const {id: team_id} = createTeam(app.chat, ada, {name: 'gamma', display_name: 'Gamma'});
    createChannel(app.chat, ada, {team_id, type: 'O', name: 'orchard', display_name: 'Orchard'});
    createChannel(app.chat, ada, {team_id, type: 'O', name: 'kitchen', display_name: 'Kitchen'});
    const delta = createTeam(app.chat, ada, {name: 'delta', display_name: 'Delta'});
    const ben = await app.signIn('ben');

    await openDrawer(ben);
    await ben.getByRole('button', {name: 'Teams', exact: true}).click();
    // While the teams scroll into view, `click` may scroll the button to the edge, which leads back to the channels.
    const selectTeam = () => ben.getByRole('button', {name: 'Select Team'}).dispatchEvent('click');
    const closedTeam = ben.getByRole('button', {name: 'Delta'});
    await selectTeam();
    await closedTeam.waitFor();
    await ben.getByRole('button', {name: 'Close', exact: true}).click();
    await closedTeam.waitFor({state: 'detached'});
    // No event reports this, as during an absence.
    delta.delete_at = Date.now();
    // The list must be loaded again when it opens, as the page can't know of the deletion
    // otherwise. Gamma is awaited first, since Delta would also be absent from a list that is
    // still empty.
    await selectTeam();
    await ben.getByRole('button', {name: 'Gamma'}).waitFor();
    await closedTeam.waitFor({state: 'detached'});
    // The refusal applies to one request. The text of the server is shown to Ben, and his second
    // attempt succeeds.
    app.controls.fail('POST /teams/:id/members', 403, 1, '', 'Not today.');
    await ben.getByRole('button', {name: 'Gamma'}).click();
    await ben.getByText('Not today.').waitFor();
    await ben.getByRole('button', {name: 'OK', exact: true}).click();
    await ben.getByRole('button', {name: 'Gamma'}).click();
    await waitForChannel(ben, 'Town Square');

    await openDrawer(ben);
    await ben.getByRole('button', {name: 'Add Channels: CHANNELS'}).click();
    // A double click must open only one screen.
    await doubleClick(ben.getByText('More Channels'));
    await ben.getByText('Kitchen').waitFor();
    // The capitals show that the search ignores case. Kitchen was visible before, so its
    // disappearance proves that the list is filtered.
    await ben.getByPlaceholder('Search').fill('ORCH');
    await ben.getByText('Kitchen').waitFor({state: 'hidden'});
    // Ben opens another screen in the meantime, which stays open.
    app.controls.hold('POST /channels/:id/members');
    // The answer to this request arrives while Ben edits his profile. If the app then opened the
    // channel, it would take away the form, and the Close button below would not be found.
    await ben.getByText('Orchard').click();
    await ben.getByRole('button', {name: 'Close'}).click();
    await ben.getByRole('button', {name: 'More Options'}).click();
    await ben.getByText('Edit Profile').click();
    await ben.getByLabel('Nickname').fill('Benny');
    app.controls.release('POST /channels/:id/members');
    await ben.getByRole('button', {name: 'Close', exact: true}).click();
    // Orchard is in the drawer now: Ben has joined it, although the app didn't switch to it.
    await openChannel(ben, 'Orchard');

    // The app knows this channel from the list.
    createPost(app.chat, ada, {channel_id: channel('orchard').id, message: '~kitchen'});
    // Ben isn't a member of Kitchen yet. Following the link makes him one, which is why the drawer
    // lists the channel below.
    await ben.getByRole('link', {name: '~Kitchen'}).click();
    await waitForChannel(ben, 'Kitchen');

    await openDrawer(ben);
    await ben.getByRole('navigation').getByText('Kitchen').waitFor();
    await ben.getByRole('button', {name: 'Add Channels: DIRECT MESSAGES'}).click();
    for (const name of ['ada', 'gil']) {
        await ben.getByPlaceholder('Search').fill(name);
        await ben.getByRole('checkbox', {name: `@${name}`}).press('Enter');
        // This matches the search field only while it has the focus, which must return there after
        // a choice so that the next name can be typed.
        await ben.getByPlaceholder('Search').and(ben.locator(':focus')).waitFor();
    }
    await ben.getByRole('button', {name: 'Start'}).press('Enter');
    // Two chosen users and Ben make a group channel, whose title leaves out Ben himself.
    await waitForChannel(ben, 'Ada Kern, Gil Tan');
    // With a physical keyboard, the user can write at once.
    await ben.locator('[data-screen=MoreDirectMessages]').waitFor({state: 'detached'});
    await ben.keyboard.type('Lunch?');
    expect(await ben.getByRole('textbox').inputValue()).toBe('Lunch?');

    await openDrawer(ben);
    await ben.getByRole('navigation').getByText('Orchard').click();
    await waitForChannel(ben, 'Orchard');
    // Ada is passed as the one who removes Ben, and the app tells him about it.
    leaveChannel(app.chat, user('ben'), channel('orchard'), ada);
    await ben.getByText('Removed from Orchard').waitFor();
    await ben.getByRole('button', {name: 'OK', exact: true}).click();
    await waitForChannel(ben, 'Town Square');
    await openDrawer(ben);
    // An entry that must be present is awaited first. `count` doesn't wait, and would also return
    // 0 for a drawer that is still empty.
    await ben.getByRole('navigation').getByText('Ada Kern, Gil Tan').waitFor();
    expect(await ben.getByRole('navigation').getByText('Orchard').count()).toBe(0);
    // Closes the drawer, which would otherwise cover the button that is used next.
    await ben.goBack();

    // Links lead to the team of the message, not to the current one.
    const {id} = createPost(app.chat, ada, {channel_id: channel('planning').id, message: '@ben ~planning'});
    await ben.getByRole('button', {name: 'More Options'}).click();
    await ben.getByText('Recent Mentions').click();
    await ben.getByRole('article').filter({hasText: '~Planning'}).press(' ');
    // Without this permission, the test couldn't read the clipboard below.
    await ben.context().grantPermissions(['clipboard-read', 'clipboard-write']);
    await ben.getByText('Copy Link').click();
    // Copying takes a moment, hence the poll. Ben is in Gamma, but the link must name Alpha, the
    // team of the message.
    await expect.poll(() => ben.evaluate(() => navigator.clipboard.readText())).toContain(`/alpha/pl/${id}`);
    await ben.getByRole('link', {name: '~Planning'}).click();
    await waitForChannel(ben, 'Planning');
});

test('closes the last channel or team of a guest, and opens the next one', async () => {
    const gil = await app.signIn('gil');
    await waitForChannel(gil, 'Planning');
    // Planning is the only channel of this guest, so the app has no other one to open and shows
    // the hint.
    leaveChannel(app.chat, user('gil'), channel('planning'), user('ada'));
    await gil.getByText('Removed from Planning').waitFor();
    await gil.getByRole('button', {name: 'OK', exact: true}).click();
    const hint = gil.getByText('Your guest account has no teams or channels assigned.');
    await hint.waitFor();
    // Gil does nothing here: the app must open the channel by itself when the membership arrives.
    joinChannel(app.chat, user('gil'), channel('planning'), {by: user('ada')});
    await waitForChannel(gil, 'Planning');

    archiveChannel(app.chat, user('ada'), channel('planning'));
    // Archived channels can still be viewed at this point, so Planning stays open until Gil closes
    // it.
    await gil.getByRole('button', {name: 'Close Channel'}).click();
    await hint.waitFor();
    restoreChannel(app.chat, user('ada'), channel('planning'));
    await waitForChannel(gil, 'Planning');

    // From here on, archived channels are no longer shown. The same action now closes the channel
    // without Gil's doing, and a message explains why.
    app.controls.changeConfig({ExperimentalViewArchivedChannels: 'false'});
    archiveChannel(app.chat, user('ada'), channel('planning'));
    await gil.getByText('The channel was archived.').waitFor();
    await gil.getByRole('button', {name: 'OK', exact: true}).click();
    await hint.waitFor();
    restoreChannel(app.chat, user('ada'), channel('planning'));
    await waitForChannel(gil, 'Planning');

    // A time in `delete_at` marks the team as deleted, and 0 restores it below. With the team, its
    // channel has to go, too.
    updateTeam(app.chat, team('alpha'), {delete_at: app.chat.now()});
    await gil.getByText('Removed from Alpha').waitFor();
    await gil.getByRole('button', {name: 'OK', exact: true}).click();
    await gil.locator('[data-screen=Channel]').waitFor({state: 'detached'});
    updateTeam(app.chat, team('alpha'), {delete_at: 0});
    await waitForChannel(gil, 'Planning');
});
