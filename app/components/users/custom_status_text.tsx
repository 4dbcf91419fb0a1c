import type {ReactNode} from 'react';
import {concatStyles} from '@/styles/class_names';

/** The text of a custom status, or how long one lasts. */
export const CustomStatusText = ({text, className}: {text: ReactNode; className?: string}) => (
    <span className={concatStyles('line', className)}>{text}</span>
);
