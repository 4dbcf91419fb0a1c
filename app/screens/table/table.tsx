import type {ScreenProps} from '@/navigation/screens';
import styles from './table.module.css';

/** All of a table, of which a message shows the beginning. */
export const Table = ({renderRows, tableWidth, renderAsFlex}: ScreenProps['Table']) => (
    <main className={styles.screen}>
        <div style={{width: renderAsFlex ? '100%' : tableWidth}}>{renderRows()}</div>
    </main>
);
