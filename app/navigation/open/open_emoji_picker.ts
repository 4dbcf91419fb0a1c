import {dismissKeyboard} from '@platform/keyboard';
import {showModal} from '../helpers';
import type {BarText} from '../types';

/** Opens the emoji picker, which closes after a selection. */
export function openEmojiPicker(title: BarText, onEmojiPress: (emojiName: string) => void): void {
    dismissKeyboard();
    showModal(
        'AddReaction',
        title,
        {onEmojiPress},
        {topBar: {leftButtons: [{id: 'close-add-reaction', icon: 'close'}]}},
    );
}
