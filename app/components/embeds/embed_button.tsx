import type {CSSProperties} from 'react';
import {Button} from '@/components/kit/buttons/button';
import {EmojiLabel} from '@/components/text/emoji_label';
import {useBusy} from '@/hooks/use_busy';
import {concatStyles} from '@/styles/class_names';
import styles from './embeds.module.css';

interface Props {
    label: string;
    color?: string;
    disabled?: boolean;
    onPress: () => Promise<unknown>;
}

/**
 * A button of an attachment or an app card, which is busy until the promise of `onPress` settles. Its label can have
 * emoji.
 */
export function EmbedButton({label, color, onPress, ...button}: Props) {
    const {isBusy, run} = useBusy();
    return (
        <Button
            {...button}
            className={concatStyles(styles.button, color && styles.colored)}
            style={{'--color': color} as CSSProperties}
            busy={isBusy}
            onPress={() => run(onPress)}
        >
            <EmojiLabel message={label} />
        </Button>
    );
}
