import {General} from '@/model/general';
import {
    getPreferenceKey,
    getPreferencesWithNames,
    type PreferenceMap,
    type PreferenceRecord,
    Preferences,
} from '@/model/settings/preferences';
import {getConfig, getFeatureFlagValue} from '@/store/selectors/config';
import {createIdsSelector, createSelector} from '@/store/selectors/create_selector';
import type {GlobalState} from '@/store/state';
import {parseJson} from '@/utils/json';

export const getMyPreferences = (state: GlobalState): PreferenceMap => state.entities.preferences.myPreferences;

/** The value of a preference as text, such as `get(state, 'display_settings', 'name_format')`. */
export const get = (state: GlobalState, category: string, name: string, defaultValue = ''): string =>
    getMyPreferences(state)[getPreferenceKey(category, name)]?.value ?? defaultValue;

/** Whether a preference has any value other than "false". */
export const getBool = (state: GlobalState, category: string, name: string, defaultValue = false): boolean =>
    get(state, category, name, String(defaultValue)) !== 'false';

export function getInt(state: GlobalState, category: string, name: string, defaultValue = 0): number {
    const value = Number.parseInt(get(state, category, name, String(defaultValue)), 10);
    return Number.isNaN(value) ? defaultValue : value;
}

/** Creates a selector that lists the preferences of the category given as its second argument. */
export const makeGetCategory = () =>
    createIdsSelector(
        [getMyPreferences, (_state: GlobalState, category: string) => category],
        (preferences, category) => getPreferencesWithNames(preferences, category).map(([, record]) => record),
    );

function categorySelector(category: string) {
    const getCategory = makeGetCategory();
    return (state: GlobalState) => getCategory(state, category);
}

/** The preferences that show or hide each direct channel in the sidebar. */
export const getDirectShowPreferences = categorySelector(Preferences.CATEGORY_DIRECT_CHANNEL_SHOW);
/** The preferences that show or hide each group channel in the sidebar. */
export const getGroupShowPreferences = categorySelector(Preferences.CATEGORY_GROUP_CHANNEL_SHOW);

const switchedOn = (records: PreferenceRecord[]): string[] =>
    records.filter(({name, value}) => name && value === 'true').map(({name}) => name);

/** The ids of the favorite channels. */
export const getFavoritesPreferences = createSelector(
    [categorySelector(Preferences.CATEGORY_FAVORITE_CHANNEL)],
    switchedOn,
);
/** The ids of the users whose direct channels the preferences show in the sidebar. */
export const getVisibleTeammate = createSelector([getDirectShowPreferences], switchedOn);
/** The ids of the group channels that the preferences show in the sidebar. */
export const getVisibleGroupIds = createSelector([getGroupShowPreferences], switchedOn);

/** Whether times are shown as "14:30" instead of "2:30 PM". */
export const usesMilitaryTime = (state: GlobalState): boolean =>
    getBool(state, Preferences.CATEGORY_DISPLAY_SETTINGS, Preferences.USE_MILITARY_TIME);

/** The format of user names: the username, the full name, or the nickname if there is one. */
export function getTeammateNameDisplaySetting(state: GlobalState): string {
    const {LockTeammateNameDisplay, TeammateNameDisplay} = getConfig(state);
    const fallback = TeammateNameDisplay || General.TEAMMATE_NAME_DISPLAY.SHOW_USERNAME;
    return LockTeammateNameDisplay === 'true'
        ? fallback
        : get(state, Preferences.CATEGORY_DISPLAY_SETTINGS, Preferences.NAME_NAME_FORMAT, fallback);
}

/** The settings of the older sidebar, which has fixed sections. The flags are "true" or "false". */
export interface SidebarPreferences {
    grouping: string;
    unreads_at_top: string;
    favorite_at_top: string;
    sorting: string;
}

export const getSidebarPreferences = createSelector(
    [
        (state: GlobalState) => getBool(state, Preferences.CATEGORY_SIDEBAR_SETTINGS, 'show_unread_section'),
        (state: GlobalState) => get(state, Preferences.CATEGORY_SIDEBAR_SETTINGS, ''),
    ],
    (showUnreads, stored): SidebarPreferences =>
        parseJson<SidebarPreferences>(stored) ?? {
            grouping: 'by_type',
            unreads_at_top: String(showUnreads),
            favorite_at_top: 'true',
            sorting: 'alpha',
        },
);

/** Whether an older server's sidebar shows categories. */
export function getNewSidebarPreference(state: GlobalState): boolean {
    const setting = getConfig(state).ExperimentalChannelSidebarOrganization;
    const chosen = get(state, Preferences.CATEGORY_SIDEBAR_SETTINGS, Preferences.CHANNEL_SIDEBAR_ORGANIZATION);
    return chosen === 'true'
        ? setting === General.DEFAULT_ON || setting === General.DEFAULT_OFF
        : setting === General.DEFAULT_ON && !chosen;
}

/** The user's setting for collapsed threads, "on" or "off". The server's setting can overrule it. */
export const getCollapsedThreadsPreference = (state: GlobalState): string =>
    get(
        state,
        Preferences.CATEGORY_DISPLAY_SETTINGS,
        Preferences.COLLAPSED_REPLY_THREADS,
        getConfig(state).CollapsedThreads === General.DEFAULT_ON
            ? Preferences.COLLAPSED_REPLY_THREADS_ON
            : Preferences.COLLAPSED_REPLY_THREADS_FALLBACK_DEFAULT,
    );

/** Whether the server supports collapsed threads. */
export const isCollapsedThreadsAllowed = (state: GlobalState): boolean =>
    getFeatureFlagValue(state, 'CollapsedThreads') === 'true' && getConfig(state).CollapsedThreads !== General.DISABLED;

/** Whether replies are shown only in their thread, and not in the channel. */
export const isCollapsedThreadsEnabled = (state: GlobalState): boolean =>
    isCollapsedThreadsAllowed(state) &&
    (getConfig(state).CollapsedThreads === 'always_on' ||
        getCollapsedThreadsPreference(state) === Preferences.COLLAPSED_REPLY_THREADS_ON);
