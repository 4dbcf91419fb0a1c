import {type ComponentType, useState} from 'react';
import {ChosenChips} from '@/components/list/chosen_chips';
import type {Choice} from '@/model/forms/fields';
import {ViewTypes} from '@/model/views';
import {popTopScreen} from '@/navigation/helpers';
import {useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useSelector} from '@/store/react';
import {ChannelOptions} from './channel_options';
import {ListedOptions} from './listed_options';
import type {OptionsProps} from './options_props';
import {UserOptions} from './user_options';

const SOURCES: Record<string, ComponentType<OptionsProps>> = {
    [ViewTypes.DATA_SOURCE_USERS]: UserOptions,
    [ViewTypes.DATA_SOURCE_CHANNELS]: ChannelOptions,
};

/**
 * Lets the user select one option, or several and confirm them with "Done". The store has the options and the function
 * that gets the result.
 */
export function SelectorScreen({isMultiselect, isRemovable, selected}: ScreenProps['SelectorScreen']) {
    const {onSelect, ...source} = useSelector(state => state.views.post.selectedMenuAction);
    const componentId = useComponentId();
    const [chosen, setChosen] = useState(selected);

    const finish = (choices: Choice[]) => {
        onSelect?.(choices);
        popTopScreen(componentId);
    };
    useTopBarButtons(id => {
        if (id === 'submit-form') {
            finish([...chosen]);
        }
    });

    const remove = (value: string) => {
        if (isMultiselect) {
            setChosen(choices => choices.filter(choice => choice.value !== value));
        } else {
            finish([]);
        }
    };
    const choose = (choice: Choice) => {
        if (!isMultiselect) {
            finish([choice]);
        } else if (chosen.some(({value}) => value === choice.value)) {
            remove(choice.value);
        } else {
            setChosen([...chosen, choice]);
        }
    };

    const Options = SOURCES[source.dataSource ?? ''] ?? ListedOptions;
    return (
        <Options {...source} selectedIds={isMultiselect ? chosen.map(({value}) => value) : []} onChoose={choose}>
            {isRemovable && <ChosenChips choices={chosen} onRemove={remove} testID="selector_screen.selected" />}
        </Options>
    );
}
