import {dismissKeyboard} from '@platform/keyboard';
import {lockPortrait} from '@platform/orientation';
import {letTypeAhead} from '@platform/typed_ahead';
import type {MessageId} from '@/i18n/messages';
import {DeviceTypes} from '@/model/device';
import {AppEventEmitter, closeMainSidebar} from '@/model/events';
import type {ScreenId, ScreenProps} from './screens';
import {Navigation} from './service';
import {mergeOptions, topScreen} from './state';
import type {BarText, ScreenOptions, TopBarOptions} from './types';

if (!DeviceTypes.IS_TABLET) {
    lockPortrait();
}

const defaultOptions = (title: BarText, topBar: TopBarOptions = {}): ScreenOptions => ({
    topBar: {visible: true, title, ...topBar},
});

/** Replaces all open screens by the main one, with its side menus. */
export function resetToChannel(): void {
    Navigation.setRoot(
        {name: 'Channel', options: defaultOptions('', {visible: false})},
        {left: {name: 'MainSidebar'}, right: {name: 'SettingsSidebar'}},
    );
}

/**
 * Replaces all open screens by the one that connects to a server. The user can change its address only with
 * `allowOtherServers`.
 */
export function resetToSelectServer(allowOtherServers: boolean): void {
    Navigation.setRoot({
        name: 'SelectServer',
        passProps: {allowOtherServers},
        options: defaultOptions('', {visible: false}),
    });
}

/** Replaces all open screens by the given one. */
export function resetToScreen<N extends ScreenId>(
    name: N,
    title: BarText,
    passProps = {} as ScreenProps[N],
    options: ScreenOptions = {},
): void {
    Navigation.setRoot({name, passProps, options: mergeOptions(defaultOptions(title), options)});
}

/** Another name of `resetToScreen`. */
export const resetToTeams = resetToScreen;

/** Opens a screen above the current one. If that is in a modal, the new screen is, too. */
export function goToScreen<N extends ScreenId>(
    name: N,
    title: BarText,
    passProps = {} as ScreenProps[N],
    options: ScreenOptions = {},
): void {
    const defaults: ScreenOptions = {
        ...defaultOptions(title),
        sideMenu: {left: {enabled: false}, right: {enabled: false}},
    };
    Navigation.push({name, passProps, options: mergeOptions(defaults, options)});
}

/**
 * Closes a screen and those above it, but no modals: by default, only the top screen. The first screen of a modal and
 * the main screen stay open.
 */
export function popTopScreen(componentId = Navigation.getNavigationTopComponentId()): void {
    if (componentId) {
        Navigation.pop(componentId);
    }
}

/** Closes all screens above the first one of the top modal, or above the main screen if no modal is open. */
export async function popToRoot(): Promise<void> {
    Navigation.popToRoot();
}

/** Opens a modal with a top bar, which hides the other screens. */
export function showModal<N extends ScreenId>(
    name: N,
    title: BarText,
    passProps = {} as ScreenProps[N],
    options: ScreenOptions = {},
): void {
    Navigation.showModal({name, passProps, options: mergeOptions(defaultOptions(title), options)});
}

/** The accessible names of screens without a top bar. */
const modalNames: {[N in ScreenId]?: MessageId} = {
    CallOtherActions: 'mobile.calls.more',
    GlobalThreadOptions: 'global_threads.options.title',
    OptionsModal: 'mobile.action_menu.select',
    Permalink: 'mobile.notification_settings.auto_responder.message_placeholder',
    PostOptions: 'mobile.action_menu.select',
    ReactionList: 'mobile.reaction_list.title',
};

/** Opens a modal, such as a bottom sheet, below which the other screens stay visible. */
export function showModalOverCurrentContext<N extends ScreenId>(
    name: N,
    passProps = {} as ScreenProps[N],
    options: ScreenOptions = {},
): void {
    const title = 'title' in passProps && typeof passProps.title === 'string' ? passProps.title : '';
    const id = modalNames[name];
    const defaults: ScreenOptions = {
        background: 'transparent',
        topBar: {visible: false},
        modal: {overCurrentContext: true},
    };
    showModal(name, title || (id ? {id} : ''), passProps, mergeOptions(defaults, options));
}

/** Opens the search screen, which searches at once if there is an initial value. */
export function showSearchModal(initialValue = ''): void {
    // Shows the background of the search field before the field is rendered.
    const background = 'linear-gradient(var(--sidebar-header-bg) calc(56px + var(--inset-top)), var(--ground) 0)';
    letTypeAhead();
    showModal('Search', {id: 'search_bar.search'}, {initialValue}, {topBar: {visible: false}, background});
}

/** Closes the modal that contains the screen: by default, the top one. */
export async function dismissModal({componentId}: {componentId?: string} = {}): Promise<void> {
    const id = componentId ?? Navigation.getNavigationTopComponentId();
    if (id) {
        Navigation.dismissModal(id);
    }
}

export async function dismissAllModals(): Promise<void> {
    Navigation.dismissAllModals();
}

/** Closes everything above the main screen, the side menus included, and emits an event for this. */
export async function dismissAllModalsAndPopToRoot(): Promise<void> {
    closeMainSidebar();
    closeSettingsSideMenu();
    await dismissAllModals();
    await popToRoot();
    AppEventEmitter.emit('NAVIGATION_DISMISS_AND_POP_TO_ROOT');
}

/** Closes the channel drawer and all screens above the main one. */
export function showMainScreen(): void {
    closeMainSidebar();
    Navigation.dismissAllModals();
    Navigation.popToRoot();
}

/**
 * Call this before a request that ends on the main screen. The returned function calls `showMainScreen`, unless the user has
 * opened a screen or menu since.
 */
export function expectMainScreen(): () => void {
    const before = Navigation.getState().layers.flatMap(({screens}) => screens.map(({key}) => key));
    return () => {
        const top = topScreen(Navigation.getState());
        if (top && before.includes(top.key)) {
            showMainScreen();
        }
    };
}

/** Shows a screen above all others. Touches beside it reach the screens below. */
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

/*
 * The main side menu, on the left, has the channels. The settings side menu is on the right. Opening or closing one
 * also hides the keyboard. A menu that is docked beside the channel always stays open.
 */
export const openMainSideMenu = setSideMenu('left', true);
export const closeMainSideMenu = setSideMenu('left', false);
export const openSettingsSideMenu = setSideMenu('right', true);
export const closeSettingsSideMenu = setSideMenu('right', false);

// `closeMainSidebar` emits the first event, to which the channel sidebar listens as well.
AppEventEmitter.on('CLOSE_MAIN_SIDEBAR', closeMainSideMenu);
AppEventEmitter.on('CLOSE_SETTINGS_SIDEBAR', closeSettingsSideMenu);

/** Sets the buttons on one or both sides of a screen's top bar. Without any buttons, removes them all. */
export function setButtons(
    componentId: string,
    buttons: Pick<TopBarOptions, 'leftButtons' | 'rightButtons'> = {leftButtons: [], rightButtons: []},
): void {
    mergeNavigationOptions(componentId, {topBar: buttons});
}

/** Changes some options of an open screen. */
export function mergeNavigationOptions(componentId: string, options: ScreenOptions): void {
    Navigation.mergeOptions(componentId, options);
}
