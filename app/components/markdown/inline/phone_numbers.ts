import {createElement, Fragment, type ReactNode} from 'react';
import styles from '../markdown.module.css';

/** Shorter numbers are amounts, as in "+5%" and "03 100". */
const SEVEN_DIGITS = String.raw`(?=(?:[ +()/-]{0,3}\p{Nd}){7})`;

/** "+49", "030" or "(030)". "04" needs a long group behind it, because "08 09 10" is a list, and "03-01-2027" a date. */
const START = String.raw`(?:\+\p{Nd}+|\(?[0٠۰](?:\p{Nd}{2,}|\p{Nd}(?=\)?\P{Nd}{1,3}\p{Nd}{3}))\)?)`;
const GROUP = String.raw`(?:[ -]| ?/ ?)(?:\(0\))?\p{Nd}{2,}`;

/** Leaves out numbers within a date, a time or a price. */
export const PHONE_NUMBER = new RegExp(
    String.raw`(?<![a-z\p{Nd}]|\p{Nd}[.,:/-])${SEVEN_DIGITS}(${START}(?:${GROUP})*)(?![.,:/-]?\p{Nd})`,
    'giu',
);

/**
 * Keeps the phone numbers of a Hebrew or Arabic text in order. The browser would show "030 123 45" as "45 123 030" there.
 */
export function isolatePhoneNumbers(text: string): ReactNode {
    const parts: ReactNode[] = text.split(PHONE_NUMBER);
    for (let index = 1; index < parts.length; index += 2) {
        parts[index] = createElement('bdi', {dir: 'ltr', className: styles.phone}, parts[index]);
    }
    return parts.length > 1 ? createElement(Fragment, null, ...parts) : text;
}
