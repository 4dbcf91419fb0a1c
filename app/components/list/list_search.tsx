import type {Ref} from 'react';
import {SearchBarField} from '@/components/kit/fields/search_bar_field';
import styles from './list_search.module.css';

interface Props {
    value: string;
    onChange: (term: string) => void;
    testID?: string;
    ref?: Ref<HTMLInputElement>;
}

/** The search field above the list of a picker. */
export const ListSearch = ({value, onChange, testID, ref}: Props) => (
    <div className="column">
        <SearchBarField
            className={styles.search}
            value={value}
            // Spaces alone are no search term.
            onChangeText={typed => onChange(typed.trim() && typed)}
            onCancelButtonPress={() => onChange('')}
            isTextBox
            autoFocus="quietly"
            autoCapitalize="none"
            testID={testID}
            ref={ref}
        />
    </div>
);
