import {windowSize} from '@platform/device';
import {merge} from '../records';
import {combine, slice} from '../slice';
import type {DeviceState} from '../types/state';
import type {Orientation} from '../types/views';

const {height, width} = windowSize();

export const device = combine<DeviceState>({
    connection: slice(true, {CONNECTION_CHANGED: (_, {data}) => data}),
    dimension: slice(
        {deviceHeight: height, deviceWidth: width},
        {DEVICE_DIMENSIONS_CHANGED: (size, {data}) => merge(size, data)},
    ),
    isTablet: slice(false, {DEVICE_TYPE_CHANGED: (_, {data}) => data}),
    orientation: slice<Orientation>('PORTRAIT', {DEVICE_ORIENTATION_CHANGED: (_, {data}) => data}),
});
