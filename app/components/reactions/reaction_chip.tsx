import {EmojiView} from '@/components/emoji_view';
import {usePress} from '@/hooks/use_press';

interface Props {
    emojiName: string;
    count: number;
    highlight: boolean;
    onPress: (emojiName: string, highlight: boolean) => void;
    onLongPress: () => void;
}

/** An emoji with the number of users who reacted with it. `highlight` tells whether the current user is one of them. */
export function ReactionChip({emojiName, count, highlight, onPress, onLongPress}: Props) {
    const press = usePress({onPress: () => onPress(emojiName, highlight), onLongPress, delayLongPress: 350});
    return (
        <button
            type="button"
            className="chip"
            aria-pressed={highlight}
            aria-label={`${emojiName}, ${count}`}
            {...press}
        >
            <span className="emoji">
                <EmojiView emojiName={emojiName} className="line" literal={`:${emojiName}:`} />
            </span>
            {count}
        </button>
    );
}
