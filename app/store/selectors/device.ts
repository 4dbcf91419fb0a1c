import {DeviceTypes, type Dimension} from '@/model/device';
import type {GlobalState} from '@/store/state';

export const getDimensions = (state: GlobalState): Dimension => state.device.dimension;

export function isLandscape(state: GlobalState): boolean {
    const {deviceWidth, deviceHeight} = getDimensions(state);
    return deviceWidth > deviceHeight;
}

export const isTablet = (state: GlobalState): boolean => state.device.isTablet;

/** Leaves the messages 450 px beside the sidebar, which is more than any phone has. */
const MIN_WIDTH_FOR_SIDEBAR = 700;

/** Whether the app has only a narrow part of a tablet's screen. */
export const isSplitView = (state: GlobalState): boolean =>
    isTablet(state) && getDimensions(state).deviceWidth < MIN_WIDTH_FOR_SIDEBAR;

/** Whether the channel sidebar is shown beside the channel. Otherwise, it is a drawer. */
export const hasPermanentSidebar = (state: GlobalState): boolean =>
    isTablet(state) && state.device.permanentSidebar && !isSplitView(state);

/** The width beside the sidebar, or that of the window. */
export const getContentWidth = (state: GlobalState): number =>
    getDimensions(state).deviceWidth - (hasPermanentSidebar(state) ? DeviceTypes.TABLET_WIDTH : 0);
