import {dismissKeyboard} from '@platform/keyboard';
import {showModal} from '../helpers';
import type {BarText} from '../types';

/** Lets the user choose an emoji. The picker closes by itself. */
export function openEmojiPicker(title: BarText, onEmojiPress: (emojiName: string) => void): void {
    dismissKeyboard();
    showModal(
        'AddReaction',
        title,
        {onEmojiPress},
        {topBar: {leftButtons: [{id: 'close-add-reaction', icon: 'close'}]}},
    );
}
