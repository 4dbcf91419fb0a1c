/*
 * Shows the labels of the chosen options in a button and lets another screen change them. The
 * component keeps no choice itself: `selected` comes in, is turned into a list and is named with
 * the help of the store. A press dispatches the request with its callback first and then opens the
 * screen. What the user picks there comes back through that callback to `onSelected`, and the
 * caller has to pass it in again as `selected` for the field to show it.
 */
import {memo, type ReactNode, useId} from 'react';
import {setAutocompleteSelector} from '@/actions/integrations/attachment_actions';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {FieldLabel} from '@/components/kit/fields/field_label';
import {FieldNotes} from '@/components/kit/fields/field_notes';
import {joinList} from '@/i18n/join_list';
import {useLocale} from '@/i18n/locale_provider';
import {useText} from '@/i18n/use_text';
import type {Choice} from '@/model/forms/fields';
import type {SelectorRequest} from '@/model/integrations';
import {ViewTypes} from '@/model/views';
import {goToScreen} from '@/navigation/helpers';
import {useSelector, useStore} from '@/store/react';
import {getChannel} from '@/store/selectors/channels/channels';
import {getDisplayName} from '@/store/selectors/users/users';
import type {GlobalState} from '@/store/state';
import {concatStyles} from '@/styles/class_names';
import {sameFields} from '@/utils/records';
import styles from './autocomplete_selector.module.css';

/**
 * `onSelect` is left out because `open` makes its own, which takes a list of choices and
 * translates it for `onSelected`.
 */
interface Props extends Omit<SelectorRequest, 'onSelect'> {
    label?: ReactNode;
    /**
     * Shown while no choice has a name, and also handed to `goToScreen`. An empty one falls back
     * to the default text in both places.
     */
    placeholder?: string;
    helpText?: ReactNode;
    errorText?: ReactNode;
    optional?: boolean;
    /**
     * Has the label rendered by `FieldLabel` even if the field isn't optional. With neither flag,
     * the label is shown as it is.
     */
    showRequiredAsterisk?: boolean;
    disabled?: boolean;
    isMultiselect?: boolean;
    /** The current choice, which the caller stores. */
    selected?: Choice | readonly Choice[] | null;
    /**
     * Called with one choice, or with all of them in the order in which the user made them for `isMultiselect`. An
     * `optional` choice is null after the user has removed it.
     */
    onSelected: (choice: Choice | Choice[] | null) => void;
    testID?: string;
}

/**
 * `Array.isArray` alone doesn't narrow a readonly array away when it is false, so the compiler
 * would not accept the other case as a single `Choice`.
 */
const isList = (selected: Choice | readonly Choice[]): selected is readonly Choice[] => Array.isArray(selected);

/** Returns the label of a choice. A choice from a form's default value may have an id only. */
function getName(state: GlobalState, dataSource: string | undefined, {text, value}: Choice): string | undefined {
    // The choice's own text wins over the store, so a user or channel that comes with a text is
    // not looked up.
    if (text) {
        return text;
    }
    if (dataSource === ViewTypes.DATA_SOURCE_USERS) {
        return getDisplayName(state, value);
    }
    // Undefined for a channel that the store doesn't have, and for an option of any other source
    // without a text. The two callers treat this differently: the field leaves the name out, while
    // `open` keeps the choice.
    return dataSource === ViewTypes.DATA_SOURCE_CHANNELS ? getChannel(state, value)?.display_name : undefined;
}

/**
 * A form field with the current choice. A press opens the options on a separate screen: users, channels, an app's
 * options or a fixed list.
 */
export const AutocompleteSelector = memo(function AutocompleteSelector(props: Props) {
    const {
        label,
        optional = false,
        dataSource,
        options,
        getDynamicOptions,
        isMultiselect = false,
        selected,
        onSelected,
    } = props;
    const text = useText();
    const locale = useLocale();
    const {dispatch, getState} = useStore();
    const id = useId();
    const choices = selected ? (isList(selected) ? selected : [selected]) : [];
    // The empty array makes `flatMap` drop a choice without a name. As the result is a new array
    // each time, `sameFields` has to compare the contents, or each change of the store would
    // render the field again.
    const names = useSelector(state => choices.flatMap(choice => getName(state, dataSource, choice) || []), sameFields);
    const placeholder = props.placeholder || text('mobile.action_menu.select');

    const open = () => {
        const done = {id: 'submit-form', text: {id: 'mobile.forms.select.done'}} as const;
        const onSelect = (chosen: Choice[]) => {
            // An empty list gives null, which is how the removal of an `optional` choice reaches
            // the caller. A multiselect passes on the list itself, even if it is empty.
            const [first = null] = chosen;
            onSelected(isMultiselect ? chosen : first);
        };
        // Reads the store at the time of the press. A choice whose name is unknown stays in the
        // list with an empty text, so that it isn't lost when the screen opens.
        const named = choices.map(choice => ({...choice, text: getName(getState(), dataSource, choice) ?? ''}));
        // Comes before the navigation, as it carries the callback and the options, which
        // `goToScreen` isn't given.
        dispatch(setAutocompleteSelector(dataSource, onSelect, options, getDynamicOptions));
        goToScreen(
            'SelectorScreen',
            props.placeholder || {id: 'mobile.action_menu.select'},
            {isMultiselect, isRemovable: isMultiselect || optional, selected: named},
            {topBar: {rightButtons: isMultiselect ? [done] : []}},
        );
    };

    return (
        <div>
            {label && (
                <span id={`${id}label`} className="field-label">
                    {optional || props.showRequiredAsterisk ? (
                        <FieldLabel optional={optional}>{label}</FieldLabel>
                    ) : (
                        label
                    )}
                </span>
            )}
            <button
                type="button"
                id={`${id}box`}
                className={concatStyles('field', styles.box)}
                disabled={props.disabled}
                aria-haspopup="dialog"
                aria-labelledby={label ? `${id}label ${id}box` : undefined}
                aria-describedby={props.helpText || props.errorText ? `${id}note` : undefined}
                aria-invalid={Boolean(props.errorText)}
                data-testid={props.testID}
                onClick={open}
            >
                <span className={concatStyles('line', styles.text, names.length > 0 && styles.chosen)}>
                    {joinList(names, locale) || placeholder}
                </span>
                <OrvicIcon name="chevron-down" />
            </button>
            <FieldNotes id={`${id}note`} description={props.helpText} error={props.errorText} />
        </div>
    );
});
