import {useSelector} from 'react-redux';
import {Client4} from '@/client/client4';
import {useEmojiTable} from '@/hooks/use_emoji_table';
import {toCharacters} from '@/model/emojis/emojis';
import {getCustomEmojisByName} from '@/store/selectors/emojis';
import type {GlobalState} from '@/store/state';
import {concatStyles, createStyleSheet} from '@/styles/style_sheet';

interface Props {
    emojiName: string;
    /** In pixels; that of the text around it when left out. */
    size?: number;
    /** For the glyph and for the text that stands in for it. */
    className?: string;
    imageClassName?: string;
    /** Shown when there is no emoji of that name. */
    literal?: string;
    testID?: string;
}

const SHIPPED_IMAGES: Partial<Record<string, string>> = {'halvane.png': '/images/emojis/halvane.png'};

const styles = createStyleSheet({
    image: {width: '1em', height: '1em', objectFit: 'contain', verticalAlign: '-0.125em'},
    gap: {display: 'inline-block', width: '1em'},
});

/** An emoji by its name: the device's own glyph, or a picture. */
export function EmojiView({emojiName, size, className, imageClassName, literal = '', testID}: Props) {
    const table = useEmojiTable();
    const customId = useSelector((state: GlobalState) => getCustomEmojisByName(state).get(emojiName)?.id);
    const fontSize = size ? {fontSize: size} : undefined;
    if (table === undefined) {
        return <span className={styles.gap} style={fontSize} />;
    }

    const emoji = table?.getEmojiByName(emojiName);
    const source = emoji
        ? SHIPPED_IMAGES[emoji.fileName ?? '']
        : customId && Client4.getUrl() && Client4.getCustomEmojiImageUrl(customId);
    if (source) {
        return (
            <img
                key={source}
                className={concatStyles(styles.image, imageClassName)}
                style={fontSize}
                src={source}
                alt={literal || emojiName}
                data-testid={testID}
            />
        );
    }
    if (emoji && !emoji.image) {
        return null;
    }
    return (
        <span className={className} style={emoji && fontSize} data-testid={testID}>
            {emoji?.image ? toCharacters(emoji.image) : literal}
        </span>
    );
}
