import {expect, test} from 'vitest';
import {startChat} from '../../../test/support/chat';
import {setDeepLinkURL} from './app_state';
import {removeUserData, resetState} from './remove_user_data';

const chat = await startChat();

test('keeps a deep link until somebody signs in, and removes it when they sign out', async () => {
    const app = await chat.openApp();
    const getLink = () => app.getState().views.root.deepLinkURL;
    app.dispatch({type: 'DEVICE_TYPE_CHANGED', data: true});
    app.dispatch(setDeepLinkURL('/alpha/channels/books'));
    await app.dispatch(resetState());
    expect(getLink()).toBe('/alpha/channels/books');
    expect(app.getState().device.isTablet).toBe(true);

    const ada = await chat.signIn('ada');
    ada.dispatch(setDeepLinkURL('/alpha/channels/books'));
    await ada.dispatch(removeUserData());
    expect(ada.getState().views.root.deepLinkURL).toBe('');
});
