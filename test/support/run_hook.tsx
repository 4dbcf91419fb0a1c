import {options} from 'preact';
import {createRoot} from 'react-dom/client';
import {onTestFinished} from 'vitest';
import {StoreProvider} from '@/store/react';
import type {TestApp} from './test_app';

function HookRunner({useHook, onResult}: {useHook: () => unknown; onResult: (result: unknown) => void}) {
    onResult(useHook());
    return null;
}

// Runs effects at once. By default, they wait for a timer, which can outlive the test, and stops with fake timers.
options.requestAnimationFrame = queueMicrotask;

/** Runs a hook in an app without screens until the test ends. Returns a function that returns the hook's latest result. */
export function runHook<T>(app: TestApp, useHook: () => T): () => T {
    let latest: unknown;
    const keep = (result: unknown) => {
        latest = result;
    };
    // Nothing is drawn, so the container needs none of an element's methods.
    const root = createRoot({nodeType: 1, childNodes: []} as unknown as HTMLElement);
    root.render(
        <StoreProvider store={app}>
            <HookRunner useHook={useHook} onResult={keep} />
        </StoreProvider>,
    );
    onTestFinished(() => root.unmount());
    return () => latest as T;
}
