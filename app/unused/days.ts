import {isSameDay} from '@/utils/days';

export const isToday = (day: Date | number): boolean => isSameDay(day);
