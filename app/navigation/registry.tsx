import type {ComponentType} from 'react';
import {perKey} from '@/utils/per_key';
import {type Late, late, useLate} from './late';
import {PlainScreen} from './plain_screen';
import {type ScreenId, screens} from './screens';

type ScreenComponent = ComponentType<object>;

const components = perKey((name: ScreenId): Late<ScreenComponent> | undefined => {
    const load = screens[name] as (() => Promise<Record<string, ScreenComponent>>) | undefined;
    return load && late(async () => (await load())[name] as ScreenComponent);
});

/** Fetches a screen before it is opened. Opening it asks again for one that could not be had. */
export async function prepareScreen(name: ScreenId): Promise<void> {
    await components(name)
        ?.prepare()
        .catch(() => undefined);
}

function LateScreen({screen, passProps}: {screen: Late<ScreenComponent>; passProps?: object}) {
    const Screen = useLate(screen);
    return Screen && <Screen {...passProps} />;
}

export function RegisteredScreen({name, passProps}: {name: ScreenId; passProps?: object}) {
    const screen = components(name);
    return screen ? <LateScreen screen={screen} passProps={passProps} /> : <PlainScreen />;
}
