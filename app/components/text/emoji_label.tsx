import {EmojiView} from '@/components/emoji_view';
import {splitAtEmojis} from '@/model/emojis/emoji_expressions';

/** A short text with emoji, such as the label of a button. */
export const EmojiLabel = ({message}: {message: string}) => (
    <span>
        {splitAtEmojis(message).map((piece, index) =>
            // biome-ignore lint/suspicious/noArrayIndexKey: the pieces have no id and no state.
            typeof piece === 'string' ? piece : <EmojiView key={index} {...piece} />,
        )}
    </span>
);
