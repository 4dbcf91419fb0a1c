import {Preferences} from '@/model/settings/preferences';
import {getBool} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';

/** Whether the user wants to see messages such as "Ada joined the channel". */
export const shouldShowJoinLeavePosts = (state: GlobalState): boolean =>
    getBool(state, Preferences.CATEGORY_ADVANCED_SETTINGS, Preferences.ADVANCED_FILTER_JOIN_LEAVE, true);
