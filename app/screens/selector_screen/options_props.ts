import type {ReactNode} from 'react';
import type {Choice} from '@/model/forms/fields';
import type {ScreenProps} from '@/navigation/screens';

/** What every kind of list gets that options are chosen from. */
export interface OptionsProps
    extends Pick<ScreenProps['SelectorScreen'], 'dataSource' | 'options' | 'getDynamicOptions'> {
    selectedIds: readonly string[];
    onChoose: (choice: Choice) => void;
    /** Between the search field and the list. */
    children?: ReactNode;
}
