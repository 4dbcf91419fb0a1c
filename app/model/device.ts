import {cacheDirectory, isTablet} from '@platform/device';

/** What the app knows about the device when it starts. */
export const DeviceTypes = {
    DOCUMENTS_PATH: `${cacheDirectory}/Documents`,
    IMAGES_PATH: `${cacheDirectory}/Images`,
    VIDEOS_PATH: `${cacheDirectory}/Videos`,
    IS_TABLET: isTablet(),
    /** Under this key the device keeps whether the channel sidebar stays beside the channel: "true" or "false". */
    PERMANENT_SIDEBAR_SETTINGS: '@PERMANENT_SIDEBAR_SETTINGS',
    /** The width of the sidebar beside the channel, in pixels. */
    TABLET_WIDTH: 250,
} as const;

export interface Dimension {
    deviceHeight: number;
    deviceWidth: number;
}

export type Orientation = 'PORTRAIT' | 'LANDSCAPE';
