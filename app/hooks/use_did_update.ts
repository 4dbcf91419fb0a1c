import {type DependencyList, type EffectCallback, useEffect, useRef} from 'react';

/** An effect that runs when one of its dependencies changes, and not when the component appears. */
export function useDidUpdate(effect: EffectCallback, dependencies: DependencyList): void {
    const appeared = useRef(false);
    const run: EffectCallback = () => {
        if (appeared.current) {
            return effect();
        }
        appeared.current = true;
        return undefined;
    };
    // biome-ignore lint/correctness/useExhaustiveDependencies: the caller names them.
    useEffect(run, dependencies);
}
