import {openURL} from '@platform/open_url';
import {addProtocol} from '@/model/links';
import {tell} from './alerts';

/** Opens a link outside the app, or shows an alert if that fails. */
export const openLink = (url: string): void => {
    openURL(addProtocol(url)).catch(() => tell({title: 'mobile.link.error.title', text: 'mobile.link.error.text'}));
};
