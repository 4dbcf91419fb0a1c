import type {ComponentType} from 'react';
import {type Late, late, useLate} from './late';
import {PlainScreen} from './plain_screen';
import type {ScreenId, ScreenProps} from './screens';

/** Screens that are opened one after another come in one file. */
const signIn = () => import('@/screens/sign_in');
const signedIn = () => import('@/screens/signed_in');
const others = () => import('@/screens/others');

/** Where each screen is found. One without a file has no content. */
const screens: {[N in ScreenId]?: Late<ComponentType<ScreenProps[N]>>} = {
    About: late(async () => (await others()).About),
    Channel: late(async () => (await signedIn()).Channel),
    Code: late(async () => (await others()).Code),
    ErrorTeamsList: late(async () => (await others()).ErrorTeamsList),
    ForgotPassword: late(async () => (await signIn()).ForgotPassword),
    Login: late(async () => (await signIn()).Login),
    LoginOptions: late(async () => (await signIn()).LoginOptions),
    MFA: late(async () => (await signIn()).MFA),
    MainSidebar: late(async () => (await signedIn()).MainSidebar),
    OptionsModal: late(async () => (await others()).OptionsModal),
    PerfMetrics: late(async () => (await others()).PerfMetrics),
    SSO: late(async () => (await signIn()).SSO),
    SelectServer: late(async () => (await signIn()).SelectServer),
    SettingsSidebar: late(async () => (await signedIn()).SettingsSidebar),
    SlideUp: late(async () => (await others()).SlideUp),
    TermsOfService: late(async () => (await others()).TermsOfService),
};

/** Fetches a screen before it is opened. Opening it asks again for one that could not be had. */
export async function prepareScreen(name: ScreenId): Promise<void> {
    await screens[name]?.prepare().catch(() => undefined);
}

function LateScreen({screen, passProps}: {screen: Late<ComponentType<object>>; passProps?: object}) {
    const Screen = useLate(screen);
    return Screen && <Screen {...passProps} />;
}

export function RegisteredScreen({name, passProps}: {name: ScreenId; passProps?: object}) {
    const screen = screens[name] as Late<ComponentType<object>> | undefined;
    return screen ? <LateScreen screen={screen} passProps={passProps} /> : <PlainScreen />;
}
