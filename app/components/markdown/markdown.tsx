import {useEffect, useSyncExternalStore} from 'react';
import {lazyModule} from '@/navigation/lazy_module';
import {concatStyles} from '@/styles/class_names';
import styles from './markdown.module.css';
import type {MarkdownProps} from './rendered_markdown';

const {preload, subscribe, get} = lazyModule(async () => (await import('./rendered_markdown')).RenderedMarkdown);

/*
 * This folder renders messages and other texts with markdown. Start with `rendered_markdown.tsx`, which has a renderer
 * for each type of node. The folder tree parses a text to nodes and transforms them, blocks and inline have the
 * components.
 */

/** Loads the renderer before the first text is shown. */
export const prepareMarkdown = (): Promise<void> => preload().catch(() => undefined);

/** Renders a text with markdown. The plain text is shown until the renderer is loaded. */
export function Markdown(props: MarkdownProps) {
    const Renderer = useSyncExternalStore(subscribe, get);
    useEffect(() => {
        // The plain text stays readable, and the next mount retries.
        prepareMarkdown();
    }, []);
    return Renderer ? (
        <Renderer {...props} />
    ) : (
        <div className={concatStyles(styles.plain, props.baseTextStyle)}>{props.value}</div>
    );
}
