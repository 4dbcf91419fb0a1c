import type {ComponentType, ReactNode} from 'react';
import {memoize} from '@/utils/memoize';
import {PlainScreen} from './host/plain_screen';
import {type LazyModule, lazyModule, useLazyModule} from './lazy_module';
import {screenModules} from './screen_modules';
import type {ScreenId} from './screens';

type ScreenComponent = ComponentType<object>;

const components = memoize((name: ScreenId): LazyModule<ScreenComponent> | undefined => {
    const load = screenModules[name] as (() => Promise<Record<string, ScreenComponent>>) | undefined;
    return load && lazyModule(async () => (await load())[name] as ScreenComponent);
});

/** Loads a screen's module before the screen is opened. If that fails, opening the screen tries again. */
export async function prepareScreen(name: ScreenId): Promise<void> {
    await components(name)
        ?.preload()
        .catch(() => undefined);
}

interface Props {
    name: ScreenId;
    passProps?: object;
    /** Shown until the screen's module is loaded. */
    placeholder?: ReactNode;
}

function LazyScreen({screen, passProps, placeholder}: Omit<Props, 'name'> & {screen: LazyModule<ScreenComponent>}) {
    const Screen = useLazyModule(screen);
    return Screen ? <Screen {...passProps} /> : placeholder;
}

/** Renders a screen by its name, once its module is loaded. A screen without a module is a `PlainScreen`. */
export function RegisteredScreen({name, ...rest}: Props) {
    const screen = components(name);
    return screen ? <LazyScreen screen={screen} {...rest} /> : <PlainScreen />;
}
