import {dismissKeyboard} from '@platform/keyboard';
import type {FormatText} from '@/i18n/use_text';
import {showModal} from '../helpers';

export function openProfile(text: FormatText, userId: string): void {
    dismissKeyboard();
    showModal(
        'UserProfile',
        text('mobile.routes.user_profile'),
        {userId},
        {topBar: {leftButtons: [{id: 'close-settings', icon: 'close'}]}},
    );
}
