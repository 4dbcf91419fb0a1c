/*
 * Renders the content of one open screen inside an error boundary and a `ScreenContext`, either at
 * once or after a first, empty render.
 */
import {memo, useDeferredValue, useMemo, useSyncExternalStore} from 'react';
import {Boundary} from './boundary';
import {RegisteredScreen} from './registry';
import {ScreenContext} from './screen_context';
import {Navigation} from './service';
import {visibleScreens} from './state';
import type {OpenScreen} from './types';

interface Props {
    screen: OpenScreen;
    /** Else it is built in slices, while the frame already moves. */
    atOnce?: boolean;
}

/**
 * Lacks `options`, so that a screen object with new options but the same `passProps` doesn't
 * render the content again.
 */
type ContentProps = Pick<OpenScreen, 'name' | 'passProps'> & Pick<Props, 'atOnce'>;

/** What a screen shows. Its frame changes more often than that. */
const Content = memo(function Content({name, passProps, atOnce}: ContentProps) {
    // With `atOnce` false, the first render gets false and shows nothing; React then renders with
    // true in the background, where it can be interrupted.
    const isDue = useDeferredValue(true, atOnce);
    return <Boundary>{isDue && <RegisteredScreen name={name} passProps={passProps} />}</Boundary>;
});

export function ScreenContent({screen, atOnce = false}: Props) {
    const {key, componentId, name, passProps} = screen;
    // The snapshot is a boolean, so other changes in `Navigation` don't cause a render here.
    const inSight = useSyncExternalStore(Navigation.subscribe, () =>
        visibleScreens(Navigation.getState()).some(visible => visible.key === key),
    );
    const context = useMemo(() => ({key, componentId, inSight}), [key, componentId, inSight]);
    return (
        <ScreenContext value={context}>
            <Content name={name} passProps={passProps} atOnce={atOnce} />
        </ScreenContext>
    );
}
