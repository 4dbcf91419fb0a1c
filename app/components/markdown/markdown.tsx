import {useEffect, useSyncExternalStore} from 'react';
import {lazyModule} from '@/navigation/lazy_module';
import {concatStyles} from '@/styles/class_names';
import styles from './markdown.module.css';
import type {MarkdownProps} from './rendered_markdown';

const {preload, subscribe, get} = lazyModule(async () => (await import('./rendered_markdown')).RenderedMarkdown);

/** A text with markdown, as people write it in chats. It stands there as written until what renders it has come. */
export function Markdown(props: MarkdownProps) {
    const Rendered = useSyncExternalStore(subscribe, get);
    useEffect(() => {
        // The text can be read without it, and the next one asks again.
        preload().catch(() => undefined);
    }, []);
    return Rendered ? (
        <Rendered {...props} />
    ) : (
        <div className={concatStyles(styles.plain, props.baseTextStyle)}>{props.value}</div>
    );
}
