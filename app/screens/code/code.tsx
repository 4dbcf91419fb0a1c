import {CodeLines} from '@/components/markdown/blocks/code_lines';
import type {ScreenProps} from '@/navigation/screens';
import styles from './code.module.css';

/** A code block in full. The message shows only its first lines. */
export const Code = ({content}: ScreenProps['Code']) => (
    <main className={styles.screen}>
        <CodeLines lines={content.split('\n')} scrolls />
    </main>
);
