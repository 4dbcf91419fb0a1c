import type {Orientation} from '@/model/device';
import type {ActionOf} from '@/store/actions';
import type {Thunk} from '@/store/store';

export const connection =
    (online?: boolean): Thunk =>
    (dispatch, getState) => {
        if (online !== undefined && online !== getState().device.connection) {
            dispatch({type: 'CONNECTION_CHANGED', data: online});
        }
    };

export const setDeviceDimensions = (height: number, width: number): ActionOf<'DEVICE_DIMENSIONS_CHANGED'> => ({
    type: 'DEVICE_DIMENSIONS_CHANGED',
    data: {deviceHeight: height, deviceWidth: width},
});

export const setDeviceOrientation = (orientation: Orientation): ActionOf<'DEVICE_ORIENTATION_CHANGED'> => ({
    type: 'DEVICE_ORIENTATION_CHANGED',
    data: orientation,
});

export const setDeviceAsTablet = (): ActionOf<'DEVICE_TYPE_CHANGED'> => ({type: 'DEVICE_TYPE_CHANGED', data: true});
