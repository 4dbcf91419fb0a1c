import type {ReactNode} from 'react';
import {Chip} from '@/components/kit/buttons/button';
import {concatStyles} from '@/styles/class_names';
import styles from './tabs.module.css';

interface Props<T extends string> {
    tabs: ReadonlyArray<{id: T; label: ReactNode; testID?: string}>;
    selected: T;
    onSelect: (id: T) => void;
    /** For example an icon button. */
    children?: ReactNode;
}

/** A row of tabs without their panels. `children` are shown at the end of the row. */
export const Tabs = <T extends string>({tabs, selected, onSelect, children}: Props<T>) => (
    <div className={concatStyles('column', styles.tabs)}>
        <div role="tablist" className={styles.list}>
            {tabs.map(({id, label, testID}) => (
                <Chip key={id} role="tab" aria-selected={id === selected} testID={testID} onPress={() => onSelect(id)}>
                    {label}
                </Chip>
            ))}
        </div>
        {children}
    </div>
);
