import {cacheDirectory, isTablet} from '@platform/device';

/** Constants of the device, read when the app starts. */
export const DeviceTypes = {
    DOCUMENTS_PATH: `${cacheDirectory}/Documents`,
    IMAGES_PATH: `${cacheDirectory}/Images`,
    VIDEOS_PATH: `${cacheDirectory}/Videos`,
    IS_TABLET: isTablet(),
    /**
     * The storage key of the setting that keeps the channel sidebar beside the channel. Its values are "true" and
     * "false".
     */
    PERMANENT_SIDEBAR_SETTINGS: '@PERMANENT_SIDEBAR_SETTINGS',
    /** The width of the sidebar beside the channel, in pixels. */
    TABLET_WIDTH: 250,
} as const;

export interface Dimension {
    deviceHeight: number;
    deviceWidth: number;
}

export type Orientation = 'PORTRAIT' | 'LANDSCAPE';
