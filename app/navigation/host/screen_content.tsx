import {memo, useMemo, useSyncExternalStore} from 'react';
import {Skeleton} from '@/components/kit/states/skeleton';
import {useAfterFrame} from '@/hooks/use_after_frame';
import {RegisteredScreen} from '../registry';
import {ScreenContext} from '../screen_context';
import {Navigation} from '../service';
import {visibleScreens} from '../state';
import type {OpenScreen} from '../types';
import {Boundary} from './boundary';

interface Props {
    screen: OpenScreen;
    /** Else its frame goes first. */
    atOnce?: boolean;
}

interface ContentProps extends Pick<OpenScreen, 'name' | 'passProps'>, Pick<Props, 'atOnce'> {
    hasBar?: boolean;
}

/** What a screen shows. Its frame changes more often than that. */
const Content = memo(function Content({name, passProps, atOnce, hasBar}: ContentProps) {
    const isDue = useAfterFrame(true, atOnce);
    const waiting = hasBar && <Skeleton shape="row" />;
    return <Boundary>{isDue && <RegisteredScreen name={name} passProps={passProps} waiting={waiting} />}</Boundary>;
});

export function ScreenContent({screen, atOnce = false}: Props) {
    const {key, componentId, name, passProps, options} = screen;
    const inSight = useSyncExternalStore(Navigation.subscribe, () =>
        visibleScreens(Navigation.getState()).some(visible => visible.key === key),
    );
    const context = useMemo(() => ({key, componentId, inSight}), [key, componentId, inSight]);
    return (
        <ScreenContext value={context}>
            <Content name={name} passProps={passProps} atOnce={atOnce} hasBar={options.topBar?.visible} />
        </ScreenContext>
    );
}
