import {cacheDirectory, isTablet} from '@platform/device';

/** Facts about the device that don't change while the app runs. */
export const DeviceTypes = {
    DOCUMENTS_PATH: `${cacheDirectory}/Documents`,
    IMAGES_PATH: `${cacheDirectory}/Images`,
    VIDEOS_PATH: `${cacheDirectory}/Videos`,
    IS_TABLET: isTablet,
} as const;

export interface Dimension {
    deviceHeight: number;
    deviceWidth: number;
}

export type Orientation = 'PORTRAIT' | 'LANDSCAPE';
