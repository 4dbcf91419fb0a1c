import {cacheDirectory, isTablet} from '@platform/device';

/** What the app knows of the device from its start on. */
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
