import {dismissKeyboard} from '@platform/keyboard';
import {EmojiPicker} from '@/components/emoji_picker/emoji_picker';
import {useCloseModal} from '@/hooks/use_close_modal';
import {useTopBarButtons} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';

/** The emoji picker in a modal. Passes the selected emoji to `onEmojiPress`, adds no reaction itself, and closes. */
export function AddReaction({onEmojiPress}: ScreenProps['AddReaction']) {
    const closeModal = useCloseModal();
    const close = () => {
        dismissKeyboard();
        closeModal();
    };
    useTopBarButtons(id => {
        if (id === 'close-add-reaction') {
            close();
        }
    });
    return (
        <EmojiPicker
            testID="add_reaction.emoji_picker"
            onEmojiPress={emojiName => {
                onEmojiPress(emojiName);
                close();
            }}
        />
    );
}
