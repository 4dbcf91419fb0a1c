/*
 * Puts the keyboard away, then shows the picker as a modal with a close button on the left; a
 * chosen emoji is reported through `onEmojiPress`.
 */
import {dismissKeyboard} from '@platform/keyboard';
import {letTypeAhead} from '@platform/typed_ahead';
import {showModal} from '../helpers';
import type {BarText} from '../types';

/** Opens the emoji picker, which closes after a selection. */
export function openEmojiPicker(title: BarText, onEmojiPress: (emojiName: string) => void): void {
    dismissKeyboard();
    letTypeAhead();
    showModal(
        'AddReaction',
        title,
        {onEmojiPress},
        {topBar: {leftButtons: [{id: 'close-add-reaction', icon: 'close'}]}},
    );
}
