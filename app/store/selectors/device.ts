import type {GlobalState} from '../types/state';
import type {Dimension} from '../types/views';

export const getDimensions = (state: GlobalState): Dimension => state.device.dimension;

export function isLandscape(state: GlobalState): boolean {
    const {deviceWidth, deviceHeight} = getDimensions(state);
    return deviceWidth > deviceHeight;
}

export const isTablet = (state: GlobalState): boolean => state.device.isTablet;
