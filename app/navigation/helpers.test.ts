/*
 * Runs the helpers against the real `Navigation` and looks only at which screen is on top. Both
 * tests start with `resetToChannel`, because the navigation state is shared between them.
 */
import {expect, it} from 'vitest';
import {AppEventEmitter} from '@/model/events';
import * as helpers from './helpers';
import {Navigation} from './service';

const top = () => Navigation.getNavigationTopComponentId();

it('opens and closes screens from whatever is on top', async () => {
    helpers.resetToChannel();
    helpers.goToScreen('Thread', '');
    helpers.showModal('Settings', 'Settings');
    // Opened from a modal, this screen belongs to the modal, so one `dismissModal` closes both and
    // uncovers the thread.
    helpers.goToScreen('About', 'About');
    expect(top()).toBe('About');
    await helpers.dismissModal();
    expect(top()).toBe('Thread');
    helpers.showModalOverCurrentContext('OptionsModal', {items: []});
    // An overlay doesn't count as the top screen, but an open side menu does, as seen below.
    helpers.showOverlay('Notification', {notification: {}});
    expect(top()).toBe('OptionsModal');
    await helpers.dismissAllModalsAndPopToRoot();
    expect(top()).toBe('Channel');
    helpers.openMainSideMenu();
    expect(top()).toBe('MainSidebar');
    AppEventEmitter.emit('CLOSE_MAIN_SIDEBAR');
    expect(top()).toBe('Channel');
});

it('closes screens for an awaited channel, unless the user has opened another one meanwhile', async () => {
    helpers.resetToChannel();
    helpers.goToScreen('Thread', '');
    // Remembers the keys of Channel and Thread. "About" is not among them, so the first call does
    // nothing. Once it is closed, Thread is on top again, and the same function closes it.
    const showMainScreen = helpers.expectMainScreen();
    helpers.showModal('About', 'About');
    showMainScreen();
    expect(top()).toBe('About');
    await helpers.dismissModal();
    showMainScreen();
    expect(top()).toBe('Channel');
});
