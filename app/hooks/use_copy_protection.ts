import {addEventListener, getCachedConfig} from '@platform/managed_config';
import {useEffect, useState} from 'react';

/** Whether the device's management forbids copy and paste. */
export function useCopyProtection(): boolean {
    const [config, setConfig] = useState(getCachedConfig);
    useEffect(() => addEventListener('managedConfigDidChange', setConfig), []);
    return config.copyAndPasteProtection === 'true';
}
