import type {Ref} from 'react';
import {SearchBarField} from '@/components/kit/fields/search_bar_field';
import {isSendKey} from '@/components/kit/fields/send_key';
import styles from './list_search.module.css';

interface Props {
    value: string;
    onChange: (term: string) => void;
    /** Called for Enter on a physical keyboard. */
    onEnter?: () => void;
    testID?: string;
    ref?: Ref<HTMLInputElement>;
}

/** The search field above the list of a picker. */
export const ListSearch = ({value, onChange, onEnter, testID, ref}: Props) => (
    <div className="column">
        <SearchBarField
            className={styles.search}
            value={value}
            // Spaces alone are no search term.
            onChangeText={typed => onChange(typed.trim() && typed)}
            onCancelButtonPress={() => onChange('')}
            onKeyDown={event => isSendKey(event) && onEnter?.()}
            isTextBox
            autoFocus="quietly"
            autoCapitalize="none"
            testID={testID}
            ref={ref}
        />
    </div>
);
