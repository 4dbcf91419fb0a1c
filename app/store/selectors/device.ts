import type {Dimension} from '@/model/device';
import type {GlobalState} from '@/store/state';

export const getDimensions = (state: GlobalState): Dimension => state.device.dimension;

export function isLandscape(state: GlobalState): boolean {
    const {deviceWidth, deviceHeight} = getDimensions(state);
    return deviceWidth > deviceHeight;
}

export const isTablet = (state: GlobalState): boolean => state.device.isTablet;
