import {type AppBindingLocation, AppBindingLocations, AppFieldTypes} from './constants';
import type {AppBindingRecord, AppFieldRecord, AppFormRecord} from './types';

const {POST_MENU_ITEM, CHANNEL_HEADER_ICON, COMMAND, IN_POST} = AppBindingLocations;

const hasBlank = (text: string) => /[ \t]/.test(text);

/** Drops items that equal an earlier one. */
function distinct<T>(items: T[], isEqual: (a: T, b: T) => boolean): T[] {
    const kept: T[] = [];
    for (const item of items) {
        if (!kept.some(earlier => isEqual(earlier, item))) {
            kept.push(item);
        }
    }
    return kept;
}

function cleanField(field: AppFieldRecord): AppFieldRecord[] {
    if (!field.name || hasBlank(field.name) || hasBlank(field.label || field.name)) {
        return [];
    }
    if (field.type !== AppFieldTypes.STATIC_SELECT) {
        return [field];
    }
    const options = distinct(
        (field.options ?? []).filter(({label, value}) => label || value),
        (a, b) => a.value === b.value || (a.label || a.value) === (b.label || b.value),
    );
    return options.length ? [{...field, options}] : [];
}

/**
 * Drops invalid fields: those without a name, with a space in the name or label, with a repeated label, and static
 * selects without options. Also drops the empty and repeated options of static selects.
 */
export const cleanForm = (form: AppFormRecord): AppFormRecord => ({
    ...form,
    fields: distinct((form.fields ?? []).flatMap(cleanField), (a, b) => (a.label || a.name) === (b.label || b.name)),
});

const inherit = (child: AppBindingRecord, parent: AppBindingRecord): AppBindingRecord => ({
    ...child,
    app_id: child.app_id || parent.app_id,
    call: child.call ?? parent.call,
    form: child.form ? cleanForm(child.form) : parent.form,
    label: child.label || child.location || '',
    location: `${parent.location ?? ''}/${child.location ?? ''}`,
});

const isCallable = ({app_id, call, form}: AppBindingRecord) => Boolean(app_id && (call ?? form?.call));

/**
 * Cleans the children of a binding at all levels. They inherit its app, call and form, their labels default to their
 * locations, and the locations become full paths. Drops those without a label, groups without usable children, and
 * others without a call. In commands and posts, also drops those with a repeated label. `top` is the location of the
 * top-level binding. In commands, labels must be single words, because users type them.
 */
export function cleanBinding(binding: AppBindingRecord, top: AppBindingLocation): AppBindingRecord {
    if (!binding.bindings?.length) {
        return binding;
    }
    const usable = binding.bindings.flatMap(sent => {
        const child = inherit(sent, binding);
        if (!child.label || (top === COMMAND && hasBlank(child.label))) {
            return [];
        }
        const cleaned = cleanBinding(child, top);
        return (child.bindings?.length ? cleaned.bindings?.length : isCallable(child)) ? [cleaned] : [];
    });
    const bindings = top === COMMAND || top === IN_POST ? distinct(usable, (a, b) => a.label === b.label) : usable;
    return {...binding, bindings};
}

/**
 * Returns the cleaned bindings for the post menu, the channel header and commands, in this order. Drops those for other
 * places and those without children.
 */
export const validateBindings = (bindings?: AppBindingRecord[] | null): AppBindingRecord[] =>
    [POST_MENU_ITEM, CHANNEL_HEADER_ICON, COMMAND].flatMap(location =>
        (bindings ?? [])
            .filter(binding => binding.location === location)
            .map(binding => cleanBinding(binding, location))
            .filter(binding => binding.bindings?.length),
    );
