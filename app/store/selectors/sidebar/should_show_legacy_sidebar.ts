import {getConfig, getServerVersion} from '@/store/selectors/config';
import {getNewSidebarPreference} from '@/store/selectors/settings/preferences';
import type {GlobalState} from '@/store/state';
import {isMinimumServerVersion} from '@/utils/version';

/** Whether the sidebar shows fixed sections in place of the categories that newer servers keep for each user. */
export function shouldShowLegacySidebar(state: GlobalState): boolean {
    const config = getConfig(state);
    const version = config.Version || getServerVersion(state);
    return isMinimumServerVersion(version, 5, 32)
        ? config.EnableLegacySidebar === 'true'
        : !version || !getNewSidebarPreference(state);
}
