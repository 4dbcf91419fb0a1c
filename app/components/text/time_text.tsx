import type {ComponentProps} from 'react';
import {DateText} from './date_text';

interface Props extends Omit<ComponentProps<typeof DateText>, 'format'> {
    isMilitaryTime?: boolean;
}

/** A time of day, such as "3:04 PM", or "15:04" if `isMilitaryTime` is true. */
export const TimeText = ({isMilitaryTime, ...rest}: Props) => (
    <DateText {...rest} format={isMilitaryTime ? 'H:mm' : 'h:mm A'} />
);
