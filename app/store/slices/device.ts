import {windowSize} from '@platform/device';
import type {Orientation} from '@/model/device';
import type {DeviceState} from '@/store/state';
import {merge} from '@/utils/records';
import {combine, slice} from '../slice';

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
