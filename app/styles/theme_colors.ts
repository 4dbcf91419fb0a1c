import type {Theme} from '@/model/themes/types';
import {changeOpacity, isLight} from '@/utils/colors';

/** For texts of less weight. Any fainter, and they can't be read on the light themes. */
export const secondaryText = (theme: Theme): string => changeOpacity(theme.centerChannelColor, 0.75);

export const separator = (theme: Theme): string => changeOpacity(theme.centerChannelColor, 0.1);

/** Which of the system's two looks suits a theme: for keyboards, carets and scroll bars. */
export const getKeyboardAppearanceFromTheme = (theme: Theme): 'light' | 'dark' =>
    isLight(theme.centerChannelBg) ? 'light' : 'dark';
