import type {ReactNode} from 'react';
import type {Choice} from '@/model/forms/fields';
import type {SelectorRequest} from '@/model/integrations';

/** The properties of the lists for users, channels and other options. */
export interface OptionsProps extends Omit<SelectorRequest, 'onSelect'> {
    selectedIds: readonly string[];
    onChoose: (choice: Choice) => void;
    /** Shown between the search field and the list. */
    children?: ReactNode;
}
