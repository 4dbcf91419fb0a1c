import type {AsyncAction} from '@/actions/frame';
import {inTurn} from '@/actions/in_turn';

/** Lets joining and leaving a channel wait for each other: a late answer to the one must not undo the other. */
export const comeOrGo = <T>(channel: string, step: AsyncAction<T>): AsyncAction<T> =>
    inTurn(`membership in ${channel}`, step);
