import type {ComponentType, ReactNode} from 'react';
import {perKey} from '@/utils/per_key';
import {PlainScreen} from './host/plain_screen';
import {type Late, late, useLate} from './late';
import {screenModules} from './screen_modules';
import type {ScreenId} from './screens';

type ScreenComponent = ComponentType<object>;

const components = perKey((name: ScreenId): Late<ScreenComponent> | undefined => {
    const load = screenModules[name] as (() => Promise<Record<string, ScreenComponent>>) | undefined;
    return load && late(async () => (await load())[name] as ScreenComponent);
});

/** Fetches a screen before it is opened. Opening it asks again for one that could not be had. */
export async function prepareScreen(name: ScreenId): Promise<void> {
    await components(name)
        ?.prepare()
        .catch(() => undefined);
}

interface Props {
    name: ScreenId;
    passProps?: object;
    /** Stands there until the screen's module has come. */
    waiting?: ReactNode;
}

function LateScreen({screen, passProps, waiting}: Omit<Props, 'name'> & {screen: Late<ScreenComponent>}) {
    const Screen = useLate(screen);
    return Screen ? <Screen {...passProps} /> : waiting;
}

export function RegisteredScreen({name, ...rest}: Props) {
    const screen = components(name);
    return screen ? <LateScreen screen={screen} {...rest} /> : <PlainScreen />;
}
