import type {ComponentProps} from 'react';
import {useNow} from '@/hooks/use_now';
import {formatPlayingTime} from '@/utils/playing_time';

interface Props extends Omit<ComponentProps<'time'>, 'children'> {
    /** When the call started. */
    value: number;
    updateIntervalInSeconds?: number;
}

/** The time since a call started, such as "01:05". Without an interval, it is not updated. */
export const CallDuration = ({value, updateIntervalInSeconds, ...rest}: Props) => (
    <time {...rest}>{formatPlayingTime(Math.max(0, useNow(updateIntervalInSeconds) - value) / 1000, 1)}</time>
);
