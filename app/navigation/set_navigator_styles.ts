/*
 * Recolours one open screen by merging a theme's colours into its options: one behind the screen,
 * one behind the top bar, and one shared by the bar's text and buttons.
 */
import type {Theme} from '@/model/themes/types';
import {mergeNavigationOptions} from './helpers';
import type {ScreenId} from './screens';

/** Screens whose back button keeps a colour of its own. */
const OWN_BACK_BUTTON: ReadonlySet<string> = new Set<ScreenId>([
    'AddReaction',
    'ChannelInfo',
    'CreateChannel',
    'EditPost',
    'ErrorTeamsList',
    'MoreChannels',
    'MoreDirectMessages',
    'Permalink',
    'SelectTeam',
    'Settings',
    'TermsOfService',
    'UserProfile',
]);

/** Puts a theme's colours on an open screen. */
export function setNavigatorStyles(componentId: string, theme: Theme): void {
    const color = theme.sidebarHeaderTextColor;
    // Spreading `false` adds nothing, so for 'Settings' the options passed on have no `backButton`
    // key, while for 'Thread' they do.
    mergeNavigationOptions(componentId, {
        background: theme.centerChannelBg,
        topBar: {
            background: theme.sidebarHeaderBg,
            color,
            leftButtonColor: color,
            rightButtonColor: color,
            ...(!OWN_BACK_BUTTON.has(componentId) && {backButton: {color}}),
        },
    });
}
