import {hashCode} from '@/utils/hash_code';

/** An option of a menu. */
export interface Choice {
    text: string;
    value: string;
}

export type FieldValue = string | boolean | Choice | Choice[] | null;

export type FormValues = Record<string, FieldValue>;

/** The supported types of text fields. */
export const validTypes = ['input', 'textarea', 'number', 'email', 'tel', 'url', 'password'] as const;

export type TextType = (typeof validTypes)[number];

/** Returns the text type of this name, or "input" if there is none. */
export const toTextType = (name = ''): TextType => validTypes.find(type => type === name) ?? 'input';

const MAX_TEXT_LENGTH = 3000;
const MAX_LINE_LENGTH = 150;

/** Returns the maximum length of a text: the one that the form asks for, or a default for the type. */
export const getMaxLength = (type: TextType, asked = 0): number =>
    asked || (type === 'textarea' ? MAX_TEXT_LENGTH : MAX_LINE_LENGTH);

interface CommonFieldSpec {
    name: string;
    label?: string;
    placeholder?: string;
    /** Markdown below the field. */
    description?: string;
    /** The initial value. */
    value: FieldValue;
    optional?: boolean;
    disabled?: boolean;
}

/** The description of a form field. Apps and interactive dialogs both use it. */
export type FieldSpec = CommonFieldSpec &
    (
        | {type: 'text'; subtype: TextType; minLength?: number; maxLength: number}
        | {type: 'bool'}
        | {type: 'radio'; options: Choice[]}
        | {type: 'select'; dataSource?: string; options?: Choice[]; isMultiselect?: boolean}
        /** Submit buttons. The value is that of the pressed one. */
        | {type: 'buttons'; options: Choice[]}
        /** A text between the fields. */
        | {type: 'markdown'}
        /** A field that is submitted but not shown. */
        | {type: 'hidden'}
    );

/**
 * Returns the id of a form or of one of its steps. `definition` has all that the form shows and sends, and the place
 * where it was opened: equal forms have the same id. It is a hash, because the device stores it.
 */
export const getFormId = (definition: unknown): string => `form ${hashCode(JSON.stringify(definition))}`;

export interface FormContent {
    /** See `getFormId`. A refresh leaves it out, because the step stays the same. */
    id?: string;
    /** Markdown above the fields. */
    introduction?: string;
    fields: readonly FieldSpec[];
}

/** Whether the user can enter a value in the field. */
export const isInput = ({type}: FieldSpec): boolean => !['buttons', 'markdown', 'hidden'].includes(type);
