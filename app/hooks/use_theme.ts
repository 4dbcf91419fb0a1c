import {useSelector} from 'react-redux';
import {getTheme} from '@/store/selectors/theme';
import type {Theme} from '@/store/types/theme';

export const useTheme = (): Theme => useSelector(getTheme);
