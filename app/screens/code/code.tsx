/*
 * Splits the content at line feeds and shows all lines on a scrolling screen. `postId` ties this
 * screen to a post through `useCloseWithPost`, whose callback pops it.
 */
import {CodeLines} from '@/components/markdown/blocks/code_lines';
import {useCloseWithPost} from '@/hooks/use_close_with_post';
import {popTopScreen} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import styles from './code.module.css';

/** A code block in full. The message shows only its first lines. */
export function Code({content, postId}: ScreenProps['Code']) {
    const componentId = useComponentId();
    useCloseWithPost(postId, () => popTopScreen(componentId));
    return (
        <main className={styles.screen}>
            <CodeLines lines={content.split('\n')} scrolls />
        </main>
    );
}
