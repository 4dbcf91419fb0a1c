import type {ReactNode} from 'react';
import {RenderedMarkdown} from '@/components/markdown/rendered_markdown';
import {concatStyles} from '@/styles/class_names';
import styles from './embeds.module.css';

interface Props {
    /** The colour of the bar at the side. Invalid colours are ignored. */
    color?: string;
    children: ReactNode;
}

/** A card below a message, from an integration or an app. */
export const EmbedCard = ({color, children}: Props) => (
    <section className={concatStyles('card', styles.card)} style={{borderLeftColor: color}}>
        {children}
    </section>
);

const NO_KEYS: [] = [];

/** A title with inline markdown. Mentions, channels and hashtags in it are plain text, and images are left out. */
export const EmbedTitle = ({value}: {value: string}) => (
    <h3 className={styles.title}>
        <RenderedMarkdown
            value={value}
            isInline
            mentionKeys={NO_KEYS}
            disableHashtags
            disableAtMentions
            disableChannelLink
            disableGallery
        />
    </h3>
);
