import {AppFieldTypes} from '@/model/apps/constants';
import type {AppBindingRecord, AppFieldRecord, AppFormRecord} from '@/model/apps/types';

/* Helpers for the characters and words of a command line. */

/** The value of the character after the end of the line. */
export const END = '';

/** Phone keyboards turn two hyphens into one dash. */
export const EM_DASH = '—';

export const isSpace = (character: string): boolean => character === ' ' || character === '\t';

/** Compares without regard to case. */
export const isSameWord = (a: string, b: string): boolean => a.toLowerCase() === b.toLowerCase();

/** Compares without regard to case. */
export const startsWith = (text: string, start: string): boolean => text.toLowerCase().startsWith(start.toLowerCase());

/** The word that the user types for a command. Some labels include the slash. */
export const getCommandWord = ({label}: AppBindingRecord): string => label.replace(/^\//, '');

/** The fields that a command can set. */
export const getTypedFields = (form?: AppFormRecord): AppFieldRecord[] =>
    form?.fields?.filter(({type, readonly}) => type !== AppFieldTypes.MARKDOWN && !readonly) ?? [];
