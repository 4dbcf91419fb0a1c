import {createContext, useContext, useEffect, useEffectEvent, useLayoutEffect} from 'react';
import {Navigation} from './service';

interface ScreenContextValue {
    key: number;
    componentId: string;
    inSight: boolean;
}

/** The open screen that a component stands in. */
export const ScreenContext = createContext<ScreenContextValue>({key: 0, componentId: '', inSight: true});

export const useComponentId = (): string => useContext(ScreenContext).componentId;

/** Hears of the presses on the buttons in this screen's top bar. */
export function useTopBarButtons(onPress: (buttonId: string) => void): void {
    const {key} = useContext(ScreenContext);
    const press = useEffectEvent(onPress);
    useEffect(
        () =>
            Navigation.onButtonPressed(event => {
                if (event.key === key) {
                    press(event.buttonId);
                }
            }),
        [key],
    );
}

/**
 * Answers Back in this screen's place. Enable it only while there is something to answer: without a handler, Back
 * closes the screen, and leaves the app from the first one.
 */
export function useBackHandler(onBack: () => void, enabled = true): void {
    const {key} = useContext(ScreenContext);
    const answer = useEffectEvent(onBack);
    // Back may come with the frame that shows what it is to answer.
    useLayoutEffect(() => (enabled ? Navigation.handleBack(() => answer(), key) : undefined), [enabled, key]);
}

interface Appearance {
    onAppear?: () => void;
    /** Also runs when the screen is closed, and still finds the component's latest state. */
    onDisappear?: () => void;
}

/** Follows this screen as it comes into sight and is covered by others. */
export function useAppearance({onAppear, onDisappear}: Appearance): void {
    const {inSight} = useContext(ScreenContext);
    const appear = useEffectEvent(() => onAppear?.());
    const disappear = useEffectEvent(() => onDisappear?.());
    useEffect(() => {
        if (!inSight) {
            return undefined;
        }
        appear();
        return () => disappear();
    }, [inSight]);
}
