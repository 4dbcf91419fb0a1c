import type {ReactNode} from 'react';
import type {Choice} from '@/model/forms/fields';
import type {ScreenProps} from '@/navigation/screens';

/** The properties of the lists for users, channels and other options. */
export interface OptionsProps
    extends Pick<ScreenProps['SelectorScreen'], 'dataSource' | 'options' | 'getDynamicOptions'> {
    selectedIds: readonly string[];
    onChoose: (choice: Choice) => void;
    /** Shown between the search field and the list. */
    children?: ReactNode;
}
