import {Preferences} from '@/model/settings/preferences';
import type {Theme} from '@/model/themes/types';
import {saveSetting} from './preferences';

/** Saves the theme of a team or, with an empty id, of all teams without their own. Tells the user if that fails. */
export const saveTheme = (teamId: string, theme: Theme) =>
    saveSetting(Preferences.CATEGORY_THEME, teamId, JSON.stringify(theme), 'mobile.display_settings.theme');
