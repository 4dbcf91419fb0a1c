import {useEffect, useState} from 'react';

/** Returns a signal that is aborted when the component is unmounted, for requests that must not go on without it. */
export function useUnmountSignal(): AbortSignal {
    const [controller] = useState(() => new AbortController());
    useEffect(() => () => controller.abort(), [controller]);
    return controller.signal;
}
