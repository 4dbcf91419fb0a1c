import {closesUnusedConversations} from '@/model/sidebar/conversations';
import type {Theme} from '@/model/themes/types';
import {getConfig, getServerVersion} from '@/store/selectors/config';
import {createSelector} from '@/store/selectors/create_selector';
import {getMyPreferences} from '@/store/selectors/settings/preferences';
import {getTheme} from '@/store/selectors/settings/theme';
import type {GlobalState} from '@/store/state';

/** Whether the sidebar closes direct messages that nobody uses. */
export const shouldAutocloseDMs = (state: GlobalState): boolean =>
    closesUnusedConversations(getConfig(state), getMyPreferences(state), getServerVersion(state));

/** A selector for styles that depend on the theme. Each call makes one with a memo of its own. */
export const makeGetStyleFromTheme = <S>() =>
    createSelector([getTheme, (_state: GlobalState, getStyle: (theme: Theme) => S) => getStyle], (theme, getStyle) =>
        getStyle(theme),
    );
