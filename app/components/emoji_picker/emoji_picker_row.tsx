/*
 * Draws one row of emoji buttons, each reporting its emoji's name when pressed.
 */
import {memo} from 'react';
import {EmojiView} from '@/components/emoji_view';
import {toSpokenName} from '@/model/emojis/emojis';
import type {EmojiItem} from '@/store/selectors/emojis/emoji_picker';
import styles from './emoji_picker.module.css';

interface Props {
    items: readonly EmojiItem[];
    onEmojiPress: (emojiName: string) => void;
}

/**
 * `memo` skips a row only while `items` and `onEmojiPress` keep their identity, so a parent that
 * creates either anew on each render loses the benefit.
 */
export const EmojiPickerRow = memo(function EmojiPickerRow({items, onEmojiPress}: Props) {
    return (
        <div className={styles.row}>
            {items.map(({name}) => (
                <button key={name} type="button" aria-label={toSpokenName(name)} onClick={() => onEmojiPress(name)}>
                    <EmojiView emojiName={name} />
                </button>
            ))}
        </div>
    );
});
