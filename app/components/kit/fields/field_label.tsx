import type {ReactNode} from 'react';
import {useText} from '@/i18n/use_text';
import styles from './field_label.module.css';

interface Props {
    children: ReactNode;
    optional?: boolean;
}

/** The text of a label, followed by "(optional)" or an asterisk. The caller renders the label around it. */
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
