/*
 * Gives a component the store's theme and renders it again when that changes.
 */
import {useSelector} from 'react-redux';
import type {Theme} from '@/model/themes/types';
import {getTheme} from '@/store/selectors/theme';

export const useTheme = (): Theme => useSelector(getTheme);
