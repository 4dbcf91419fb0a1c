import {getItem, setItem} from '@platform/app_storage';
import {DeviceTypes} from '@/model/device';

const SETTING = DeviceTypes.PERMANENT_SIDEBAR_SETTINGS;

/** A tablet shows the channel list beside the content until its user chooses otherwise. */
export async function setupPermanentSidebar(): Promise<void> {
    if (!DeviceTypes.IS_TABLET) {
        return;
    }
    try {
        if ((await getItem(SETTING)) === null) {
            await setItem(SETTING, 'true');
        }
    } catch {
        // The app starts without the setting: a browser can forbid the page its storage.
    }
}
