import {getItem} from '@platform/app_storage';
import {useEffect, useState} from 'react';
import {DeviceTypes} from '@/model/device';
import {AppEventEmitter} from '@/model/events';

const {IS_TABLET, PERMANENT_SIDEBAR_SETTINGS} = DeviceTypes;

/** As last read, so that a row that comes into view is laid out right at once. */
let lastKnown: boolean = IS_TABLET;

/** Whether the user of a tablet wants the channel list beside the content. */
export function usePermanentSidebar(): boolean {
    const [isPermanent, setPermanent] = useState(lastKnown);
    useEffect(() => {
        if (!IS_TABLET) {
            return undefined;
        }
        const read = async () => {
            lastKnown = (await getItem(PERMANENT_SIDEBAR_SETTINGS)) === 'true';
            setPermanent(lastKnown);
        };
        read();
        return AppEventEmitter.on(PERMANENT_SIDEBAR_SETTINGS, read);
    }, []);
    return isPermanent;
}
