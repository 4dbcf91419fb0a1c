import {getViewPortWidth} from '@/model/files/images';
import {useSelector} from '@/store/react';
import {getDimensions, hasPermanentSidebar} from '@/store/selectors/device';
import type {GlobalState} from '@/store/state';

const getSetting = (state: GlobalState) => state.device.permanentSidebar;

/**
 * Whether the user's setting keeps the channel sidebar beside the channel. `hasPermanentSidebar` tells whether it is
 * shown there, which also takes a wide window.
 */
export const usePermanentSidebar = (): boolean => useSelector(getSetting);

/**
 * The maximum width of an image in a post. Limited by the shorter side of the window, as it is without the on-screen
 * keyboard.
 */
export const useViewPortWidth = (isReplyPost = false): number =>
    useSelector(state => {
        const {deviceWidth: width, deviceHeight: height} = getDimensions(state);
        return getViewPortWidth(isReplyPost, hasPermanentSidebar(state), {width, height});
    });
