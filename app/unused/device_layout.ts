import {useSelector} from '@/store/react';
import {isRunningInSplitView} from '@/store/selectors/device';

/** Whether the app has only a narrow part of a tablet's screen. */
export const useSplitView = (): boolean => useSelector(isRunningInSplitView);
