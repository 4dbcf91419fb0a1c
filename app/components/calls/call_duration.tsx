import type {ComponentProps} from 'react';
import {useNow} from '@/hooks/use_now';
import {formatPlayingTime} from '@/utils/playing_time';

interface Props extends Omit<ComponentProps<'time'>, 'children'> {
    /** When the call started. */
    value: number;
    /** By default, the text is not updated. */
    updateIntervalInSeconds?: number;
}

export const CallDuration = ({value, updateIntervalInSeconds, ...rest}: Props) => (
    <time {...rest}>{formatPlayingTime(Math.max(0, useNow(updateIntervalInSeconds) - value) / 1000, 1)}</time>
);
