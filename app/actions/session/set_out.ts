import {perServices} from '@/services';
import {getCurrentChannelId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';
import {latestOnly} from '@/utils/latest_only';

const journeysOf = perServices(latestOnly);

/** For a channel that takes a while to reach. Gives the question whether the user still waits for it. */
export const setOut = (): Thunk<() => boolean> => (_dispatch, getState, services) => {
    const isLatest = journeysOf(services)();
    const place = getCurrentChannelId(getState());
    return () => isLatest() && (!place || place === getCurrentChannelId(getState()));
};
