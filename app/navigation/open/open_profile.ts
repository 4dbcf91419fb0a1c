/*
 * Shows a user in a modal with a close button; the opener passes only the user's id.
 */
import {dismissKeyboard} from '@platform/keyboard';
import {showModal} from '../helpers';

export function openProfile(userId: string): void {
    dismissKeyboard();
    showModal(
        'UserProfile',
        {id: 'mobile.routes.user_profile'},
        {userId},
        {topBar: {leftButtons: [{id: 'close-settings', icon: 'close', testID: 'close.settings.button'}]}},
    );
}
