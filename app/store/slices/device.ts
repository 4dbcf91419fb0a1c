import {windowSize} from '@platform/device';
import type {Dimension, Orientation} from '@/model/device';
import type {DeviceState} from '@/store/state';
import {merge} from '@/utils/records';
import {combineReducers, slice} from '../slice';

export interface DeviceActions {
    /** `data` says whether the device is online. */
    CONNECTION_CHANGED: {data: boolean};
    DEVICE_DIMENSIONS_CHANGED: {data: Dimension};
    /** `data` says whether the device is a tablet. */
    DEVICE_TYPE_CHANGED: {data: boolean};
    DEVICE_ORIENTATION_CHANGED: {data: Orientation};
    DEVICE_TIMEZONE_CHANGED: {data: string};
    /** `data` says whether the user wants the channel sidebar to stay beside the channel on a tablet. */
    PERMANENT_SIDEBAR_CHANGED: {data: boolean};
}

const {height, width} = windowSize();

export const device = combineReducers<DeviceState>({
    connection: slice(true, {CONNECTION_CHANGED: (_, {data}) => data}),
    dimension: slice(
        {deviceHeight: height, deviceWidth: width},
        {DEVICE_DIMENSIONS_CHANGED: (size, {data}) => merge(size, data)},
    ),
    isTablet: slice(false, {DEVICE_TYPE_CHANGED: (_, {data}) => data}),
    orientation: slice<Orientation>('PORTRAIT', {DEVICE_ORIENTATION_CHANGED: (_, {data}) => data}),
    permanentSidebar: slice(false, {PERMANENT_SIDEBAR_CHANGED: (_, {data}) => data}),
    timezone: slice('', {DEVICE_TIMEZONE_CHANGED: (_, {data}) => data}),
});
