import {EmojiView} from '@/components/emoji_view';
import {useOptimisticValue} from '@/hooks/use_optimistic_value';
import {usePress} from '@/hooks/use_press';
import {toSpokenName} from '@/model/emojis/emojis';
import {emptyFunction} from '@/utils/empty_function';

interface Props {
    emojiName: string;
    count: number;
    highlight: boolean;
    /** Resolves once the reaction is stored. Until then, the chip shows the result that the user expects. */
    onPress: (emojiName: string, highlight: boolean) => Promise<{error?: unknown}>;
    onLongPress: () => void;
}

/** An emoji with the number of users who reacted with it. `highlight` tells whether the current user is one of them. */
export function ReactionChip({emojiName, count, highlight, onPress, onLongPress}: Props) {
    const [isOwn, setOwn] = useOptimisticValue(highlight, next => onPress(emojiName, !next), emptyFunction);
    const press = usePress({onPress: () => setOwn(!isOwn), onLongPress, delayLongPress: 350});
    const shownCount = count + Number(isOwn) - Number(highlight);
    return (
        <button
            type="button"
            className="chip"
            aria-pressed={isOwn}
            aria-label={`${toSpokenName(emojiName)}, ${shownCount}`}
            {...press}
        >
            <span className="emoji">
                <EmojiView emojiName={emojiName} className="line" literal={`:${emojiName}:`} />
            </span>
            {/* No "0" while the last reaction is being removed. */}
            {shownCount || null}
        </button>
    );
}
