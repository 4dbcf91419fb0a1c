import type {ReactNode} from 'react';
import {RenderedMarkdown} from '@/components/markdown/rendered_markdown';
import {concatStyles} from '@/styles/class_names';
import styles from './embeds.module.css';

interface Props {
    /** Of the bar at its side. One that is no colour leaves the bar as it is. */
    color?: string;
    children: ReactNode;
}

/** What an integration or an app adds to a message. */
export const EmbedCard = ({color, children}: Props) => (
    <section className={concatStyles('card', styles.card)} style={{borderLeftColor: color}}>
        {children}
    </section>
);

const NO_KEYS: [] = [];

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
