import type {AsyncAction} from '@/actions/server_call';
import {getPreferencesByCategory, Preferences} from '@/model/settings/preferences';
import type {Theme} from '@/model/themes/types';
import {getCurrentUserId} from '@/store/selectors/current';
import {getMyPreferences} from '@/store/selectors/settings/preferences';
import {deletePreferences, saveSetting} from './preferences';

/** Saves the theme of a team or, with an empty id, of all teams without their own. Tells the user if that fails. */
export const saveTheme = (teamId: string, theme: Theme) =>
    saveSetting(Preferences.CATEGORY_THEME, teamId, JSON.stringify(theme), 'mobile.display_settings.theme');

/** Deletes the themes of single teams, so that every team has the common one. */
export const deleteTeamSpecificThemes = (): AsyncAction => async (dispatch, getState) => {
    const themes = getPreferencesByCategory(getMyPreferences(getState()), Preferences.CATEGORY_THEME);
    themes.delete('');
    return themes.size ? dispatch(deletePreferences(getCurrentUserId(getState()), [...themes.values()])) : {data: true};
};
