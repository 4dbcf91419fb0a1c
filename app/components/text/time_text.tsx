import type {ComponentProps} from 'react';
import {DateText} from './date_text';

interface Props extends Omit<ComponentProps<typeof DateText>, 'format'> {
    isMilitaryTime?: boolean;
}

export const TimeText = ({isMilitaryTime, ...rest}: Props) => (
    <DateText {...rest} format={isMilitaryTime ? 'H:mm' : 'h:mm A'} />
);
