import {AppFieldTypes} from '@/model/apps/constants';
import type {AppBindingRecord, AppFieldRecord, AppFormRecord} from '@/model/apps/types';

/* What users type for the things that apps have named. */

/** What the cursor finds behind the last character. */
export const END = '';

export const EM_DASH = '—';

export const isSpace = (character: string): boolean => character === ' ' || character === '\t';

export const isSameWord = (a: string, b: string): boolean => a.toLowerCase() === b.toLowerCase();

export const beginsWith = (text: string, beginning: string): boolean =>
    text.toLowerCase().startsWith(beginning.toLowerCase());

/** Some apps label a command with the "/" that users type before it. */
export const wordOf = ({label}: AppBindingRecord): string => label.replace(/^\//, '');

/** The fields that a command can fill in. */
export const getTypedFields = (form?: AppFormRecord): AppFieldRecord[] =>
    form?.fields?.filter(({type, readonly}) => type !== AppFieldTypes.MARKDOWN && !readonly) ?? [];
