/*
 * Draws the rows that the opener passes as a function, inside the Markdown styles. The content is
 * as wide as the screen's container with `renderAsFlex`, and `tableWidth` wide otherwise. The
 * post's ID is handed over with a callback that pops this very screen.
 */
import markdownStyles from '@/components/markdown/markdown.module.css';
import {useCloseWithPost} from '@/hooks/use_close_with_post';
import {popTopScreen} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import styles from './table.module.css';

/** A table in full. The message shows only its beginning. */
export function Table({renderRows, tableWidth, renderAsFlex, postId}: ScreenProps['Table']) {
    const componentId = useComponentId();
    useCloseWithPost(postId, () => popTopScreen(componentId));
    return (
        <main dir="auto" className={styles.screen}>
            <div className={markdownStyles.markdown} style={{width: renderAsFlex ? '100%' : tableWidth}}>
                {renderRows()}
            </div>
        </main>
    );
}
