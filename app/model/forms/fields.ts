/** An entry of a menu: what it says, and what it stands for. */
export interface Choice {
    text: string;
    value: string;
}

export type FieldValue = string | boolean | Choice | Choice[] | null;

export type FormValues = Record<string, FieldValue>;

/** The kinds of text that a form may ask for. */
export const validTypes = ['input', 'textarea', 'number', 'email', 'tel', 'url', 'password'] as const;

export type TextType = (typeof validTypes)[number];

export const toTextType = (name = ''): TextType => validTypes.find(type => type === name) ?? 'input';

const LONGEST_TEXT = 3000;
const LONGEST_LINE = 150;

export const getMaxLength = (type: TextType, asked = 0): number =>
    asked || (type === 'textarea' ? LONGEST_TEXT : LONGEST_LINE);

interface CommonFieldSpec {
    name: string;
    label?: string;
    placeholder?: string;
    /** Markdown under the field. */
    description?: string;
    /** What it holds at first. */
    value: FieldValue;
    optional?: boolean;
    disabled?: boolean;
}

/** One field of a form, whoever the form comes from. */
export type FieldSpec = CommonFieldSpec &
    (
        | {type: 'text'; subtype: TextType; minLength?: number; maxLength: number}
        | {type: 'bool'}
        | {type: 'radio'; options: Choice[]}
        | {type: 'select'; dataSource?: string; options?: Choice[]; isMultiselect?: boolean}
        /** The buttons that send the form, of which the pressed one is the value. */
        | {type: 'buttons'; options: Choice[]}
        /** A text between the fields. */
        | {type: 'markdown'}
        /** Goes with the others, and nobody sees it. */
        | {type: 'hidden'}
    );

export interface FormContent {
    /** Markdown over the fields. */
    introduction?: string;
    fields: readonly FieldSpec[];
}

/** Whether the user fills the field in. */
export const isFilledIn = ({type}: FieldSpec): boolean => !['buttons', 'markdown', 'hidden'].includes(type);
