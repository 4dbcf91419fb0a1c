import {dismissKeyboard} from '@platform/keyboard';
import type {Services} from '@/services';
import {showModal, showModalOverCurrentContext} from '../helpers';
import {Navigation} from '../service';

/** Opens a screen as a modal or sheet. If it is open already, it only gets the new properties, unless `opensAgain`. */
export const openScreen: Services['openScreen'] = (
    name,
    passProps,
    {title = '', kind, opensAgain, ...options} = {},
) => {
    dismissKeyboard();
    if (!opensAgain && Navigation.setProps(name, passProps)) {
        return;
    }
    if (kind === 'sheet') {
        showModalOverCurrentContext(name, passProps, options);
    } else {
        showModal(name, title, passProps, options);
    }
};
