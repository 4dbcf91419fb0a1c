/*
 * Checks that clearing the store treats a deep link differently with and without a signed-in user.
 */
import {expect, test} from 'vitest';
import {startChat} from '../../../test/support/chat';
import {endSession, resetState} from './forget_user';
import {setDeepLinkURL} from './restart';

const chat = await startChat();

test('a link waits for whoever signs in, and goes with whoever signs out', async () => {
    const app = await chat.openApp();
    const getLink = () => app.getState().views.root.deepLinkURL;
    app.dispatch({type: 'DEVICE_TYPE_CHANGED', data: true});
    app.dispatch(setDeepLinkURL('/alpha/channels/books'));
    // Nobody is signed in, so the reset carries the link over, along with the facts about the
    // device.
    await app.dispatch(resetState());
    expect(getLink()).toBe('/alpha/channels/books');
    expect(app.getState().device.isTablet).toBe(true);

    const ada = await chat.signIn('ada');
    ada.dispatch(setDeepLinkURL('/alpha/channels/books'));
    // The same reset runs here with Ada's id still in the store, which empties the link.
    await ada.dispatch(endSession());
    expect(ada.getState().views.root.deepLinkURL).toBe('');
});
