import {EmojiView} from '@/components/emoji_view';
import {splitAtEmojis} from '@/model/emojis/emoji_expressions';

/** A short text, such as a button's, with its emoji drawn. */
export const EmojiLabel = ({message}: {message: string}) => (
    <span>
        {splitAtEmojis(message).map((piece, index) =>
            // biome-ignore lint/suspicious/noArrayIndexKey: the pieces have no other name, and hold nothing.
            typeof piece === 'string' ? piece : <EmojiView key={index} {...piece} />,
        )}
    </span>
);
