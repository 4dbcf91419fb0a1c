import {afterAll, vi} from 'vitest';
import {alerts} from '@/navigation/alert';
import {Navigation} from '@/navigation/service';
import {NO_SCREENS} from '@/navigation/state';

/** Files of unit tests share their modules. Ends what a file has replaced or left open before the next one starts. */
afterAll(() => {
    vi.useRealTimers();
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
    while (alerts.first()) {
        alerts.removeFirst();
    }
    Object.assign(Navigation, {state: NO_SCREENS});
});
