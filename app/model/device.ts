import {cacheDirectory, isTablet} from '@platform/device';

/** What the app knows of the device from its start on. */
export const DeviceTypes = {
    DOCUMENTS_PATH: `${cacheDirectory}/Documents`,
    IMAGES_PATH: `${cacheDirectory}/Images`,
    VIDEOS_PATH: `${cacheDirectory}/Videos`,
    IS_TABLET: isTablet,
    PERMANENT_SIDEBAR_SETTINGS: '@PERMANENT_SIDEBAR_SETTINGS',
    TABLET_WIDTH: 250,
    AUTOCOMPLETE_MAX_HEIGHT: isTablet ? 200 : 145,
    POST_INPUT_MAX_HEIGHT: isTablet ? 150 : 88,
} as const;

export interface Dimension {
    deviceHeight: number;
    deviceWidth: number;
}

export type Orientation = 'PORTRAIT' | 'LANDSCAPE';
