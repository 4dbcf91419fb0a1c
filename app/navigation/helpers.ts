import {dismissKeyboard} from '@platform/keyboard';
import {lockPortrait} from '@platform/orientation';
import {DeviceTypes} from '@/model/device';
import {AppEventEmitter} from '@/model/events';
import {RuntimeState} from '@/runtime_state';
import type {ScreenId, ScreenProps} from './screens';
import {Navigation} from './service';
import {mergeOptions} from './state';
import type {BarText, ScreenOptions, TopBarOptions} from './types';

if (!DeviceTypes.IS_TABLET) {
    lockPortrait();
}

// However a modal is closed, with Back or a drag too, the stack of modals keeps in step.
Navigation.onModalDismissed(({componentId}) => RuntimeState.removeNavigationModal(componentId));

/** How screens look unless their opener says otherwise. */
const standardLook = (title: BarText, topBar: TopBarOptions = {}): ScreenOptions => ({
    topBar: {visible: true, title, backButton: {testID: 'screen.back.button'}, ...topBar},
});

export function resetToChannel(passProps: ScreenProps['Channel'] = {}): void {
    RuntimeState.clearNavigationComponents();
    Navigation.setRoot(
        {name: 'Channel', passProps, options: standardLook('', {visible: false})},
        {left: {name: 'MainSidebar'}, right: {name: 'SettingsSidebar'}},
    );
}

export function resetToSelectServer(allowOtherServers: boolean): void {
    RuntimeState.clearNavigationComponents();
    Navigation.setRoot({
        name: 'SelectServer',
        passProps: {allowOtherServers},
        options: standardLook('', {visible: false}),
    });
}

/** The screen takes the place of all others, so that nothing lies behind it. */
export function resetToScreen<N extends ScreenId>(
    name: N,
    title: BarText,
    passProps = {} as ScreenProps[N],
    options: ScreenOptions = {},
): void {
    RuntimeState.clearNavigationComponents();
    Navigation.setRoot({name, passProps, options: mergeOptions(standardLook(title), options)});
}

export const resetToTeams = resetToScreen;

export function goToScreen<N extends ScreenId>(
    name: N,
    title: BarText,
    passProps = {} as ScreenProps[N],
    options: ScreenOptions = {},
): void {
    const defaults: ScreenOptions = {
        ...standardLook(title),
        popGesture: true,
        sideMenu: {left: {enabled: false}, right: {enabled: false}},
    };
    Navigation.push(RuntimeState.getNavigationTopComponentId(), {
        name,
        passProps,
        options: mergeOptions(defaults, options),
    });
}

export function popTopScreen(componentId = RuntimeState.getNavigationTopComponentId()): void {
    if (componentId) {
        Navigation.pop(componentId);
    }
}

export async function popToRoot(): Promise<void> {
    const componentId = RuntimeState.getNavigationTopComponentId();
    if (componentId) {
        Navigation.popToRoot(componentId);
    }
}

export function showModal<N extends ScreenId>(
    name: N,
    title: BarText,
    passProps = {} as ScreenProps[N],
    options: ScreenOptions = {},
): void {
    // What appears in the modal must find it open.
    RuntimeState.addNavigationModal(name);
    Navigation.showModal({name, passProps, options: mergeOptions(standardLook(title), options)});
}

/** The modal fades in over the screens below, which stay in sight. */
export function showModalOverCurrentContext<N extends ScreenId>(
    name: N,
    passProps = {} as ScreenProps[N],
    options: ScreenOptions = {},
): void {
    const title = 'title' in passProps && typeof passProps.title === 'string' ? passProps.title : '';
    const defaults: ScreenOptions = {
        background: 'transparent',
        topBar: {visible: false},
        modal: {overCurrentContext: true},
    };
    showModal(name, title, passProps, mergeOptions(defaults, options));
}

/** The search field is the bar. Its ground comes with the screen, and not only when the field is drawn. */
export function showSearchModal(initialValue = ''): void {
    const background = 'linear-gradient(var(--sidebar-header-bg) calc(56px + var(--inset-top)), var(--ground) 0)';
    showModal('Search', '', {initialValue}, {topBar: {visible: false}, background});
}

export async function dismissModal({componentId}: {componentId?: string} = {}): Promise<void> {
    const id = componentId ?? RuntimeState.getNavigationTopComponentId();
    if (id && RuntimeState.hasModalsOpened()) {
        Navigation.dismissModal(id);
    }
}

export async function dismissAllModals(): Promise<void> {
    if (RuntimeState.hasModalsOpened()) {
        Navigation.dismissAllModals();
        RuntimeState.clearNavigationModals();
    }
}

export async function dismissAllModalsAndPopToRoot(): Promise<void> {
    await dismissAllModals();
    await popToRoot();
    AppEventEmitter.emit('NAVIGATION_DISMISS_AND_POP_TO_ROOT');
}

/** Shows a screen above all others, which go on taking the touches beside it. */
export function showOverlay<N extends ScreenId>(name: N, passProps: ScreenProps[N], options: ScreenOptions = {}): void {
    Navigation.showOverlay({name, passProps, options});
}

export async function dismissOverlay(componentId: string): Promise<void> {
    Navigation.dismissOverlay(componentId);
}

const setSideMenu = (side: 'left' | 'right', open: boolean) => () => {
    dismissKeyboard();
    Navigation.setMenu(side, open);
};

export const openMainSideMenu = setSideMenu('left', true);
export const closeMainSideMenu = setSideMenu('left', false);
export const openSettingsSideMenu = setSideMenu('right', true);
export const closeSettingsSideMenu = setSideMenu('right', false);

export function setButtons(
    componentId: string,
    buttons: Pick<TopBarOptions, 'leftButtons' | 'rightButtons'> = {leftButtons: [], rightButtons: []},
): void {
    mergeNavigationOptions(componentId, {topBar: buttons});
}

export function mergeNavigationOptions(componentId: string, options: ScreenOptions): void {
    Navigation.mergeOptions(componentId, options);
}
