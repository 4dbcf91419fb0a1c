import {useEffect, useState} from 'react';

/** Returns a signal that is aborted when the component is removed, for what must not go on without it. */
export function useRemovalSignal(): AbortSignal {
    const [controller] = useState(() => new AbortController());
    useEffect(() => () => controller.abort(), [controller]);
    return controller.signal;
}
