import type {ReactNode} from 'react';
import {createStyleSheet} from '@/styles/style_sheet';

const styles = createStyleSheet({
    layout: {display: 'flex', flex: 1, flexDirection: 'column', minHeight: 0},
});

/** Fills the space above the keyboard: the window shrinks when one opens, and what is inside follows. */
export const KeyboardLayout = ({children, testID}: {children: ReactNode; testID?: string}) => (
    <div className={styles.layout} data-testid={testID}>
        {children}
    </div>
);
