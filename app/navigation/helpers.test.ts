import {beforeAll, expect, it} from 'vitest';
import {RuntimeState} from '@/runtime_state';
import * as helpers from './helpers';
import {componentDidAppearListener, componentDidDisappearListener} from './screen_listeners';
import {Navigation} from './service';

beforeAll(() => {
    Navigation.onScreenAppeared(componentDidAppearListener);
    Navigation.onScreenDisappeared(componentDidDisappearListener);
});

/** The screens that were shown and the modals, top first. */
const known = () => [RuntimeState.navigationComponentIdStack.join(' '), RuntimeState.navigationModalStack.join(' ')];

it('knows what is on top, whoever opened or closed it', async () => {
    helpers.resetToChannel();
    expect(known()).toEqual(['Channel', '']);
    helpers.goToScreen('Thread', '');
    expect(known()).toEqual(['Thread Channel', '']);
    helpers.showModal('Settings', 'Settings');
    helpers.goToScreen('About', 'About');
    expect(known()).toEqual(['About Channel', 'Settings']);
    await helpers.dismissModal();
    expect(known()).toEqual(['Thread Channel', '']);
    helpers.showModalOverCurrentContext('OptionsModal', {items: []});
    expect(known()).toEqual(['OptionsModal Thread Channel', 'OptionsModal']);
    Navigation.back();
    expect(known()).toEqual(['Thread Channel', '']);
    helpers.showOverlay('Notification', {notification: {}});
    expect(known()).toEqual(['Thread Channel', '']);
    helpers.popTopScreen();
    helpers.openMainSideMenu();
    expect(known()).toEqual(['MainSidebar Channel', '']);
    Navigation.back();
    expect(known()).toEqual(['Channel', '']);
});
