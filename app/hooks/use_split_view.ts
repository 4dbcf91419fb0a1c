import {isRunningInSplitView} from '@platform/device';
import {useSelector} from 'react-redux';
import {DeviceTypes} from '@/model/device';
import {getDimensions} from '@/store/selectors/device';

/** Whether another app shares a tablet's screen with this one. */
export function useSplitView(): boolean {
    // Sharing begins and ends with a change of the window's size.
    useSelector(getDimensions);
    return DeviceTypes.IS_TABLET && isRunningInSplitView();
}
