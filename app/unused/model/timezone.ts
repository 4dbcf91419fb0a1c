import {getUtcOffsetForTimeZone} from '@/model/users/timezone';

export const getDeviceUtcOffset = (): number => getUtcOffsetForTimeZone();
