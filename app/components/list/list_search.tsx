import {SearchBarField} from '@/components/kit/fields/search_bar_field';
import styles from './list_search.module.css';

interface Props {
    value: string;
    onChange: (term: string) => void;
    testID?: string;
}

/** The search field above the list of a picker. */
export const ListSearch = ({value, onChange, testID}: Props) => (
    <div className="column">
        <SearchBarField
            className={styles.search}
            value={value}
            onChangeText={onChange}
            onCancelButtonPress={() => onChange('')}
            autoCapitalize="none"
            testID={testID}
        />
    </div>
);
