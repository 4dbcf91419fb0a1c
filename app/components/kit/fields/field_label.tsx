import type {ReactNode} from 'react';
import {useText} from '@/i18n/use_text';
import styles from './field_label.module.css';

interface Props {
    children: ReactNode;
    optional?: boolean;
}

/** The label of a field, marked as optional or required. */
export function FieldLabel({children, optional = false}: Props) {
    const text = useText();
    return (
        <>
            {children}{' '}
            <span className={optional ? styles.optional : styles.required}>
                {optional ? text('channel_modal.optional') : '*'}
            </span>
        </>
    );
}
