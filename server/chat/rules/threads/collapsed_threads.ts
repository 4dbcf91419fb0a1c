import {Preferences} from '@/model/settings/preferences';
import type {Chat} from '../../chat';
import {getPreference} from '../users/preferences';

/** Whether replies are shown only in their threads for the user. The server can leave that choice to the users. */
export function hasCollapsedThreads(chat: Chat, userId: string): boolean {
    const {CollapsedThreads = 'disabled', FeatureFlagCollapsedThreads} = chat.db.config;
    if (FeatureFlagCollapsedThreads !== 'true' || CollapsedThreads === 'disabled') {
        return false;
    }
    const chosen = getPreference(
        chat,
        userId,
        Preferences.CATEGORY_DISPLAY_SETTINGS,
        Preferences.COLLAPSED_REPLY_THREADS,
    );
    return CollapsedThreads === 'always_on' || (chosen ? chosen === 'on' : CollapsedThreads === 'default_on');
}
