import markdownStyles from '@/components/markdown/markdown.module.css';
import type {ScreenProps} from '@/navigation/screens';
import styles from './table.module.css';

/** A table in full. The message shows only its beginning. */
export const Table = ({renderRows, tableWidth, renderAsFlex}: ScreenProps['Table']) => (
    <main dir="auto" className={styles.screen}>
        <div className={markdownStyles.markdown} style={{width: renderAsFlex ? '100%' : tableWidth}}>
            {renderRows()}
        </div>
    </main>
);
