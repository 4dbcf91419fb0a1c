import {createContext, useContext, useEffect, useEffectEvent, useLayoutEffect, useSyncExternalStore} from 'react';
import {type BackOptions, Navigation} from './service';
import {topScreen} from './state';

interface ScreenContextValue {
    key: number;
    componentId: string;
    isVisible: boolean;
}

/** The open screen that contains a component. Outside of screens, Back and buttons of a top bar can't be handled. */
export const ScreenContext = createContext<ScreenContextValue>({key: 0, componentId: '', isVisible: true});

export const useComponentId = (): string => useContext(ScreenContext).componentId;

/** Whether no other screen, menu or sheet is open above this screen. Overlays don't count. */
export function useIsOnTop(): boolean {
    const {key} = useContext(ScreenContext);
    return useSyncExternalStore(Navigation.subscribe, () => (topScreen(Navigation.getState())?.key ?? key) === key);
}

/** Handles presses on the buttons in this screen's top bar. */
export function useTopBarButtons(onPress: (buttonId: string) => void): void {
    const {key} = useContext(ScreenContext);
    const press = useEffectEvent(onPress);
    useEffect(() => Navigation.handleButtons(key, buttonId => press(buttonId)), [key]);
}

/**
 * Handles Back while `enabled`. Otherwise, Back closes the screen, or leaves the app if this is the first one. With
 * `isForBrowser`, the top bar's arrow, drags and Escape still close the screen.
 */
export function useBackHandler(onBack: () => void, enabled = true, {isForBrowser, isFallback}: BackOptions = {}): void {
    const {key} = useContext(ScreenContext);
    const handle = useEffectEvent(onBack);
    // A layout effect, as Back may be pressed right after the first frame.
    useLayoutEffect(
        () => (enabled ? Navigation.handleBack(() => handle(), key, {isForBrowser, isFallback}) : undefined),
        [enabled, key, isForBrowser, isFallback],
    );
}

interface Appearance {
    onAppear?: () => void;
    onDisappear?: () => void;
}

/**
 * Calls `onAppear` when this screen becomes visible, and `onDisappear` when it is hidden or closed, or when the
 * component is removed.
 */
export function useAppearance({onAppear, onDisappear}: Appearance): void {
    const {isVisible} = useContext(ScreenContext);
    const appear = useEffectEvent(() => onAppear?.());
    const disappear = useEffectEvent(() => onDisappear?.());
    useEffect(() => {
        if (!isVisible) {
            return undefined;
        }
        appear();
        return () => disappear();
    }, [isVisible]);
}
