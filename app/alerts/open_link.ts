import {openURL} from '@platform/open_url';
import {tell} from './alerts';

/** Opens a link outside the app, and tells the user when it can't be opened. */
export const openLink = (url: string): void => {
    openURL(url).catch(() => tell({title: 'mobile.link.error.title', text: 'mobile.link.error.text'}));
};
