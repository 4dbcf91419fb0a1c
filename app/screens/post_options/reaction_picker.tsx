/*
 * Draws a row of emoji buttons for quick reactions, followed by a button for the full choice. The
 * recent emoji from the store and the emoji table go through `chooseQuickReactions`, which settles
 * the names and their order. Each press passes through one shared guard before it reaches a
 * callback of the parent, which does the reacting and closing.
 */
import {hapticFeedback} from '@platform/haptics';
import {useState} from 'react';
import {EmojiView} from '@/components/emoji_view';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {useEmojiTable} from '@/hooks/use_emoji_table';
import {useText} from '@/i18n/use_text';
import {toSpokenName} from '@/model/emojis/emojis';
import {useSelector} from '@/store/react';
import {getRecentEmojis} from '@/store/selectors/emojis/emojis';
import {preventDoubleTap} from '@/utils/prevent_double_tap';
import {chooseQuickReactions} from './quick_reactions';
import styles from './reaction_picker.module.css';

interface Props {
    addReaction: (emojiName: string) => void;
    openReactionScreen: () => void;
}

/** Recently used and common emoji for a quick reaction, and a button that opens the emoji picker. */
export function ReactionPicker({addReaction, openReactionScreen}: Props) {
    const text = useText();
    // Kept in state, because a guard made anew on each render would forget the previous press. All
    // buttons share it, so it covers presses on two different ones too.
    const [press] = useState(() => preventDoubleTap((run: () => void) => run(), 500));
    // Without a table, names are compared as they are. With it, a recent `+1` has the same number
    // as the default `thumbsup`, which is then left out.
    const table = useEmojiTable();
    const recent = useSelector(state => getRecentEmojis(state, table?.EmojiIndicesByAlias));
    return (
        <div className={styles.picker}>
            {chooseQuickReactions(recent, table?.EmojiIndicesByAlias).map(name => (
                <button
                    key={name}
                    type="button"
                    aria-label={toSpokenName(name)}
                    onClick={() =>
                        press(() => {
                            hapticFeedback();
                            addReaction(name);
                        })
                    }
                >
                    <EmojiView emojiName={name} />
                </button>
            ))}
            <button
                type="button"
                aria-label={text('mobile.post_info.add_reaction')}
                onClick={() => press(openReactionScreen)}
            >
                <OrvicIcon name="emoticon-plus-outline" />
            </button>
        </div>
    );
}
