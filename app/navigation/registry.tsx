import type {ComponentType, ReactNode} from 'react';
import {memoize} from '@/utils/memoize';
import {lazyModule, useLazyModule} from './lazy_module';
import {screenModules} from './screen_modules';
import type {ScreenId} from './screens';

type ScreenComponent = ComponentType<object>;

const components = memoize((name: ScreenId) => {
    const load = screenModules[name] as () => Promise<Record<string, ScreenComponent>>;
    return lazyModule(async () => (await load())[name] as ScreenComponent);
});

/** Loads a screen's module before the screen is opened. If that fails, opening the screen tries again. */
export async function prepareScreen(name: ScreenId): Promise<void> {
    await components(name)
        .preload()
        .catch(() => undefined);
}

interface Props {
    name: ScreenId;
    passProps?: object;
    /** Shown until the screen's module is loaded. */
    placeholder?: ReactNode;
}

/** Renders a screen by its name, once its module is loaded. */
export function RegisteredScreen({name, passProps, placeholder}: Props) {
    const Screen = useLazyModule(components(name));
    return Screen ? <Screen {...passProps} /> : placeholder;
}
