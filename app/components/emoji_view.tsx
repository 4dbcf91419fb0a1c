import {Client4} from '@/client/client4';
import {useBrokenImage} from '@/hooks/use_broken_image';
import {getEmojiTable, useEmojiTable} from '@/hooks/use_emoji_table';
import {toCharacters} from '@/model/emojis/emojis';
import {useSelector} from '@/store/react';
import {getCustomEmojisByName} from '@/store/selectors/emojis/emojis';
import {concatStyles} from '@/styles/class_names';
import styles from './emoji_view.module.css';

interface Props {
    emojiName: string;
    /** The size in pixels. By default, that of the text around the emoji. */
    size?: number;
    /** The class of the glyph or of the literal text. Images have `imageClassName`. */
    className?: string;
    imageClassName?: string;
    literal?: string;
    testID?: string;
}

const SHIPPED_IMAGES: Partial<Record<string, string>> = {'halvane.png': '/images/emojis/halvane.png'};

const fontSize = (size?: number) => (size ? {fontSize: size} : undefined);

function EmojiImage({source, emojiName, size, imageClassName, literal, testID}: Props & {source: string}) {
    const [broken, setBroken] = useBrokenImage();
    return (
        <img
            // A new key loads a broken image again: once at first, and whenever the app has reconnected.
            key={`${source} ${broken}`}
            className={concatStyles(styles.image, imageClassName)}
            style={fontSize(size)}
            src={source}
            alt={literal || emojiName}
            decoding="async"
            data-testid={testID}
            onError={() => setBroken(source)}
        />
    );
}

/** An emoji that users of this server created. */
function CustomEmoji(props: Props) {
    const {emojiName, className, literal, testID} = props;
    const id = useSelector(state => getCustomEmojisByName(state).get(emojiName)?.id);
    return id && Client4.getUrl() ? (
        <EmojiImage {...props} source={Client4.getCustomEmojiImageUrl(id)} />
    ) : (
        <span className={className} data-testid={testID}>
            {literal}
        </span>
    );
}

type EmojiTable = ReturnType<typeof useEmojiTable>;

function KnownEmoji({table, ...props}: Props & {table: EmojiTable}) {
    const {emojiName, size, className, testID} = props;
    const emoji = table?.getEmojiByName(emojiName);
    if (!emoji) {
        return <CustomEmoji {...props} />;
    }
    if (emoji.image) {
        return (
            <span className={className} style={fontSize(size)} data-testid={testID}>
                {toCharacters(emoji.image)}
            </span>
        );
    }
    const source = SHIPPED_IMAGES[emoji.fileName ?? ''];
    return source && <EmojiImage {...props} source={source} />;
}

/** Leaves a gap until the emoji table is loaded. */
function LazyEmoji(props: Props) {
    const table = useEmojiTable();
    return table === undefined ? (
        <span className={styles.gap} style={fontSize(props.size)} />
    ) : (
        <KnownEmoji {...props} table={table} />
    );
}

/**
 * An emoji, rendered as a glyph of the device or as an image. Shows `literal` if the name is neither built in nor that
 * of a stored custom emoji, and a gap until the emoji table is loaded.
 */
export function EmojiView(props: Props) {
    const table = getEmojiTable();
    return table ? <KnownEmoji {...props} table={table} /> : <LazyEmoji {...props} />;
}
