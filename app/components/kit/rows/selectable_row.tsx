import type {ReactNode} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {concatStyles} from '@/styles/class_names';
import styles from './selectable_row.module.css';

export interface SelectableRowProps {
    onPress?: () => void;
    enabled?: boolean;
    /** Shows a checkbox in front of the content. */
    selectable?: boolean;
    /** Checks the checkbox. Has no effect without `selectable`. */
    selected?: boolean;
    /** Only set while the row can be pressed. */
    testID?: string;
    children: ReactNode;
}

/** A row of a picker. */
export function SelectableRow(props: SelectableRowProps) {
    const {onPress, enabled = true, selectable = false, selected = false, testID, children} = props;
    const row = {
        ...(selectable && {role: 'checkbox', 'aria-checked': selected, 'aria-disabled': !enabled}),
        className: concatStyles('row', styles.row),
        children: (
            <>
                {selectable && (
                    <span className={concatStyles(styles.marker, selected && styles.selected)}>
                        <OrvicIcon name="check" size={20} />
                    </span>
                )}
                {children}
            </>
        ),
    };
    return enabled && onPress ? (
        <button type="button" {...row} data-testid={testID} onClick={onPress} />
    ) : (
        <div {...row} />
    );
}
