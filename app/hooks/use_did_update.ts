import {type DependencyList, type EffectCallback, useEffect, useRef} from 'react';

/** Like `useEffect`, but does not run when the component is mounted. */
export function useDidUpdate(effect: EffectCallback, dependencies: DependencyList): void {
    const isMounted = useRef(false);
    const run: EffectCallback = () => {
        if (isMounted.current) {
            return effect();
        }
        isMounted.current = true;
        return undefined;
    };
    // biome-ignore lint/correctness/useExhaustiveDependencies: the caller names them.
    useEffect(run, dependencies);
}
