import {memo, useMemo, useState, useSyncExternalStore} from 'react';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {Skeleton} from '@/components/kit/states/skeleton';
import {useAfterFrame} from '@/hooks/use_after_frame';
import {ScreenStates} from '@/hooks/use_screen_state';
import {RegisteredScreen} from '../registry';
import {ScreenContext} from '../screen_context';
import {Navigation} from '../service';
import {visibleScreens} from '../state';
import type {OpenScreen} from '../types';
import {Boundary} from './boundary';

interface Props {
    screen: OpenScreen;
    /** Renders the content in the same frame as the screen's top bar, not in the next one. */
    rendersAtOnce?: boolean;
}

interface ContentProps extends Pick<OpenScreen, 'name' | 'passProps'>, Pick<Props, 'rendersAtOnce'> {
    /** Undefined for side menus and overlays, which have no placeholder. */
    hasBar?: boolean;
}

/** The placeholder of a sheet, or of another screen with a bar of its own. */
const FloatingSpinner = () => (
    <div className="nav-loading">
        <LoadingSpinner size="small" />
    </div>
);

/** Memoised, as the options of a screen change more often than its content. */
const Content = memo(function Content({name, passProps, rendersAtOnce, hasBar}: ContentProps) {
    const isReady = useAfterFrame(true, rendersAtOnce);
    const placeholder = hasBar ? <Skeleton shape="row" /> : hasBar === false && <FloatingSpinner />;
    return (
        <Boundary>
            {isReady && <RegisteredScreen name={name} passProps={passProps} placeholder={placeholder} />}
        </Boundary>
    );
});

/** A screen without its top bar, in the context that hooks such as `useBackHandler` need. */
export function ScreenContent({screen, rendersAtOnce = false}: Props) {
    const {key, componentId, name, passProps, options} = screen;
    const isVisible = useSyncExternalStore(Navigation.subscribe, () =>
        visibleScreens(Navigation.getState()).some(visible => visible.key === key),
    );
    const context = useMemo(() => ({key, componentId, isVisible}), [key, componentId, isVisible]);
    const [screenStates] = useState(() => new Map<string, unknown>());
    return (
        <ScreenContext value={context}>
            <ScreenStates value={screenStates}>
                <Content
                    name={name}
                    passProps={passProps}
                    rendersAtOnce={rendersAtOnce}
                    hasBar={options.topBar?.visible}
                />
            </ScreenStates>
        </ScreenContext>
    );
}
