/*
 * Provides the order form and the handlers that lead from an empty form to a confirmed order.
 * `createOrderForm` rebuilds the form from the values chosen so far, which is how the varieties
 * appear after a crop is picked. `submitOrder` opens that form, rejects a wrong amount or answers
 * with a second form, whose path leads to "/order/confirm/submit". Nothing is stored between the
 * steps: what the next one needs travels in the values of the form.
 */
import type {AppCallResponse, AppFormRecord, AppFormValue, AppSelectOption} from '@/model/apps/types';
import type {App, AppCall} from '../../chat/integrations/apps';

/**
 * Derives the value from the label, so "Black Krim" becomes "black_krim". Only spaces are
 * replaced: "Bingen & Sons" becomes "bingen_&_sons". Labels that differ only in case would get the
 * same value.
 */
const createOption = (label: string): AppSelectOption => ({label, value: label.toLowerCase().replaceAll(' ', '_')});

/**
 * The keys are both the options for the crop and the values looked up when the form is rebuilt, so
 * a new crop needs an entry here and nothing else.
 */
const VARIETIES: Record<string, string[]> = {
    tomatoes: ['Black Krim', 'Green Zebra', 'Moneymaker'],
    peppers: ['Padron', 'Yolo Wonder'],
    beans: ['Blue Lake', 'Cherokee Wax', 'Trionfo Violetto'],
};

/**
 * Searched by the lookup call, which ignores case and matches anywhere in the name: "se" finds
 * both "Aarhus Seeds" and "Evora Sementes". An empty query matches them all.
 */
const SUPPLIERS = ['Aarhus Seeds', 'Bingen & Sons', 'Culemborg Collective', 'Dijon Jardin', 'Evora Sementes'];

/**
 * Reduces a form value to text, whether it is a selected option or a plain value: `{label:
 * 'Tomatoes', value: 'tomatoes'}` gives "tomatoes", and 50 gives "50". Null and undefined give an
 * empty text. Null needs its own check because its `typeof` is "object" too, and `in` would throw
 * on it.
 */
const getText = (value: AppFormValue | undefined): string =>
    typeof value === 'object' && value !== null && 'value' in value ? value.value : String(value ?? '');

/** Creates the order form for the values chosen so far. The varieties depend on the crop. */
export function createOrderForm(values: Record<string, AppFormValue> = {}): AppFormRecord {
    // Undefined as long as no crop is chosen, and also for one that is not in the table. The field
    // for varieties is then left out.
    const varieties = VARIETIES[getText(values.crop)];
    // Turns null into undefined, so a cleared field counts as one without a value. False and empty
    // text are kept.
    const getValue = (name: string) => values[name] ?? undefined;
    // `submit_buttons` refers to the last field by its name, so the two have to be renamed
    // together. The field for varieties gets no value, so a choice made for one crop is not
    // carried over to the next.
    return {
        title: 'Order seeds',
        header: 'Whoever orders before **Thursday** gets them on Monday.',
        call: {path: '/order'},
        submit_buttons: 'when',
        fields: [
            {
                name: 'crop',
                type: 'static_select',
                label: 'crop',
                modal_label: 'Crop',
                description: 'What shall grow',
                position: 1,
                is_required: true,
                refresh: true,
                options: Object.keys(VARIETIES).map(name => ({label: name, value: name})),
                value: getValue('crop'),
            },
            ...(varieties
                ? [
                      {
                          name: 'varieties',
                          type: 'static_select',
                          label: 'varieties',
                          modal_label: 'Varieties',
                          multiselect: true,
                          options: varieties.map(createOption),
                      },
                  ]
                : []),
            {
                name: 'grams',
                type: 'text',
                subtype: 'number',
                label: 'grams',
                modal_label: 'Grams',
                hint: '50',
                description: 'At most 500',
                is_required: true,
                position: 2,
                value: getValue('grams'),
            },
            {
                name: 'supplier',
                type: 'dynamic_select',
                label: 'supplier',
                modal_label: 'Supplier',
                value: getValue('supplier'),
            },
            {name: 'grower', type: 'user', label: 'grower', modal_label: 'Grower', value: getValue('grower')},
            {name: 'channel', type: 'channel', label: 'channel', modal_label: 'Tell', value: getValue('channel')},
            {name: 'organic', type: 'bool', label: 'organic', modal_label: 'Organic', value: getValue('organic')},
            {
                name: 'note',
                type: 'text',
                subtype: 'textarea',
                label: 'note',
                modal_label: 'Note',
                max_length: 200,
                value: getValue('note'),
            },
            {name: 'promise', type: 'markdown', description: 'Seeds that do not sprout are sent **again**.'},
            {name: 'when', type: 'static_select', label: 'when', options: ['Today', 'Next week'].map(createOption)},
        ],
    };
}

/** Opens the form if there are no values yet. Otherwise checks them, and asks for a confirmation. */
function submitOrder({request: {values = {}}}: AppCall): AppCallResponse {
    // Only a missing crop opens the form. A crop of null counts as given and goes on to the
    // checks.
    if (values.crop === undefined) {
        return {type: 'form', form: createOrderForm()};
    }
    // A missing amount becomes an empty text and then 0, and a word becomes NaN. Both fail the
    // check below.
    const grams = Number(getText(values.grams));
    // Negated as a whole so that NaN is rejected as well: each comparison with NaN is false, and a
    // test for `grams <= 0 || grams > 500` would let it pass.
    if (!(grams > 0 && grams <= 500)) {
        return {
            type: 'error',
            error: 'The order cannot go out yet.',
            data: {errors: {grams: 'Between 1 and 500, please.'}},
        };
    }
    // The text that the user confirms, such as "50 g of tomatoes". It is also the value of the
    // read-only field below, from which the last step takes it for its answer.
    const order = `${grams} g of ${getText(values.crop)}`;
    return {
        type: 'form',
        form: {
            title: 'Is this right?',
            header: `You order **${order}**.`,
            call: {path: '/order/confirm'},
            fields: [
                {name: 'order', type: 'text', modal_label: 'Order', value: order, readonly: true},
                {name: 'sure', type: 'bool', modal_label: 'Yes, this is right', value: false},
            ],
        },
    };
}

/** The calls for an order in two steps: a form that changes with the chosen crop, and its confirmation. */
export const orderCalls: App['calls'] = {
    '/order/form': ({request}) => ({type: 'form', form: createOrderForm(request.values)}),
    '/order/lookup': ({request: {query = ''}}) => ({
        data: {
            items: [
                ...SUPPLIERS.filter(name => name.toLowerCase().includes(query.toLowerCase())).map(createOption),
                {label: 'A supplier without a value', value: ' '},
            ],
        },
    }),
    '/order/submit': submitOrder,
    '/order/confirm/submit': ({request: {values = {}}}) =>
        values.sure
            ? {type: 'ok', markdown: `Ordered: ${getText(values.order)} :seedling:`}
            : {type: 'error', data: {errors: {sure: 'Only orders that are right go out.'}}},
};
