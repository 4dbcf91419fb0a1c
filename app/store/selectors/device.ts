import {MIN_TABLET_SIDE_PX, screenWidth} from '@platform/device';
import {DeviceTypes, type Dimension} from '@/model/device';
import type {GlobalState} from '@/store/state';

export const getDimensions = (state: GlobalState): Dimension => state.device.dimension;

export function isLandscape(state: GlobalState): boolean {
    const {deviceWidth, deviceHeight} = getDimensions(state);
    return deviceWidth > deviceHeight;
}

export const isTablet = (state: GlobalState): boolean => state.device.isTablet;

/** Leaves 450 px for the messages, which is wider than any phone. */
const MIN_SIDEBAR_WINDOW_PX = 700;

/** Whether the app has only a narrow part of a tablet's screen, or the device is folded to the size of a phone. */
export const isRunningInSplitView = (state: GlobalState): boolean => {
    const fullWidth = Math.max(MIN_TABLET_SIDE_PX, screenWidth());
    return isTablet(state) && getDimensions(state).deviceWidth < Math.min(MIN_SIDEBAR_WINDOW_PX, fullWidth);
};

/** Whether the channel sidebar is shown beside the channel. Otherwise, it is a drawer. */
export const hasPermanentSidebar = (state: GlobalState): boolean =>
    isTablet(state) && state.device.permanentSidebar && !isRunningInSplitView(state);

/** The width of the window, less that of a permanent sidebar. */
export const getContentWidth = (state: GlobalState): number =>
    getDimensions(state).deviceWidth - (hasPermanentSidebar(state) ? DeviceTypes.TABLET_WIDTH : 0);
