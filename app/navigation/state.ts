import type {NavigationState, OpenScreen, ScreenOptions, Side, SideMenus} from './types';

/* How each operation changes the open screens. Closing or changing a screen that is not open returns the same state. */

export const NO_SCREENS: NavigationState = {layers: [], overlays: []};

const isRecord = (value: unknown): value is object =>
    typeof value === 'object' && value !== null && !Array.isArray(value);

/** Merges options deeply. Lists are replaced. */
export function mergeOptions<T extends object>(base: T, over: T): T {
    const merged = {...base, ...over};
    for (const key of Object.keys(over) as Array<keyof T>) {
        const [lower, upper] = [base[key], over[key]];
        if (isRecord(lower) && isRecord(upper)) {
            merged[key] = mergeOptions(lower, upper);
        }
    }
    return merged;
}

interface Place {
    layer: number;
    position: number;
}

/** Finds the top screen with the id. */
function placeOf({layers}: NavigationState, componentId: string): Place | undefined {
    const layer = layers.findLastIndex(({screens}) => screens.some(screen => screen.componentId === componentId));
    const position = layers[layer]?.screens.findLastIndex(screen => screen.componentId === componentId);
    return position === undefined ? undefined : {layer, position};
}

function changeScreens(
    state: NavigationState,
    index: number,
    change: (screens: readonly OpenScreen[]) => readonly OpenScreen[],
): NavigationState {
    const layer = state.layers[index];
    const screens = layer && change(layer.screens);
    return screens && screens !== layer.screens
        ? {...state, layers: state.layers.with(index, {...layer, screens})}
        : state;
}

const closeMenu = (state: NavigationState): NavigationState =>
    state.openMenu ? {...state, openMenu: undefined} : state;

/** Replaces all screens but the overlays. */
export const setRoot = (state: NavigationState, screen: OpenScreen, menus?: SideMenus): NavigationState => ({
    layers: [{key: screen.key, kind: 'root', screens: [screen], menus}],
    overlays: state.overlays,
    dockedMenu: state.dockedMenu,
});

/** Adds a screen to the top layer, and closes a side menu that would cover it. */
export function push(state: NavigationState, screen: OpenScreen): NavigationState {
    const top = state.layers.length - 1;
    return changeScreens(top === 0 ? closeMenu(state) : state, top, screens => [...screens, screen]);
}

/** Removes a screen and those above it from their layer, unless it is the layer's first screen. */
export function pop(state: NavigationState, componentId: string): NavigationState {
    const place = placeOf(state, componentId);
    return place?.position ? changeScreens(state, place.layer, screens => screens.slice(0, place.position)) : state;
}

/** Removes all screens of the top layer but the first one. */
export const popToFirstScreen = (state: NavigationState): NavigationState =>
    changeScreens(state, state.layers.length - 1, screens => (screens.length > 1 ? screens.slice(0, 1) : screens));

export function addNavigationModal(state: NavigationState, screen: OpenScreen): NavigationState {
    const kind = screen.options.modal?.overCurrentContext ? 'sheet' : 'modal';
    return {...state, layers: [...state.layers, {key: screen.key, kind, screens: [screen]}]};
}

/** Closes the modal that contains the screen. */
export function removeNavigationModal(state: NavigationState, componentId: string): NavigationState {
    const index = placeOf(state, componentId)?.layer;
    return index ? {...state, layers: state.layers.toSpliced(index, 1)} : state;
}

export const clearNavigationModals = (state: NavigationState): NavigationState =>
    state.layers.length > 1 ? {...state, layers: state.layers.slice(0, 1)} : state;

export const addOverlay = (state: NavigationState, screen: OpenScreen): NavigationState => ({
    ...state,
    overlays: [...state.overlays, screen],
});

export function removeOverlay(state: NavigationState, componentId: string): NavigationState {
    const overlays = state.overlays.filter(overlay => overlay.componentId !== componentId);
    return overlays.length === state.overlays.length ? state : {...state, overlays};
}

export const clearOverlays = (state: NavigationState): NavigationState =>
    state.overlays.length ? {...state, overlays: []} : state;

/** Opens or closes a side menu. A docked menu stays as it is. */
export function setMenu(state: NavigationState, side: Side, open: boolean): NavigationState {
    if (!open) {
        return state.openMenu === side ? closeMenu(state) : state;
    }
    const canOpen = state.layers[0]?.menus?.[side] && state.openMenu !== side && state.dockedMenu !== side;
    return canOpen ? {...state, openMenu: side} : state;
}

/** Shows a side menu beside the root's screens. */
export const dockMenu = (state: NavigationState, side: 'left'): NavigationState =>
    state.dockedMenu === side ? state : {...setMenu(state, side, false), dockedMenu: side};

/** Makes the docked menu a drawer again, which is open or closed. */
export function undockMenu(state: NavigationState, isOpen: boolean): NavigationState {
    const {dockedMenu: side, ...rest} = state;
    return side ? setMenu(rest, side, isOpen) : state;
}

/** Changes the top screen with the id. */
function changeScreen(
    state: NavigationState,
    componentId: string,
    change: (screen: OpenScreen) => OpenScreen,
): NavigationState {
    const place = placeOf(state, componentId);
    const changeIt = (screen: OpenScreen, position: number) => (position === place?.position ? change(screen) : screen);
    return place ? changeScreens(state, place.layer, screens => screens.map(changeIt)) : state;
}

export const mergeScreenOptions = (
    state: NavigationState,
    componentId: string,
    options: ScreenOptions,
): NavigationState =>
    changeScreen(state, componentId, screen => ({...screen, options: mergeOptions(screen.options, options)}));

export const setProps = (state: NavigationState, componentId: string, passProps: object): NavigationState =>
    changeScreen(state, componentId, screen => ({...screen, passProps}));

/** The visible screens, the lowest first. */
export function visibleScreens({layers, openMenu, dockedMenu, overlays}: NavigationState): OpenScreen[] {
    const lowest = Math.max(
        0,
        layers.findLastIndex(({kind}) => kind !== 'sheet'),
    );
    const menus = lowest === 0 ? [dockedMenu, openMenu].map(side => side && layers[0]?.menus?.[side]) : [];
    const [first, ...above] = layers.slice(lowest).flatMap(({screens}) => screens.slice(-1));
    return [first, ...menus, ...above, ...overlays].filter(screen => screen !== undefined);
}

/** The top screen, or the open side menu above the root. */
export const topScreen = ({layers, openMenu}: NavigationState): OpenScreen | undefined =>
    openMenu && layers.length === 1 ? layers[0]?.menus?.[openMenu] : layers.at(-1)?.screens.at(-1);

/** Closes the open menu, the top screen, or the modal if that is its only screen. */
export function back(state: NavigationState): NavigationState {
    const top = topScreen(state);
    if (!top || (state.openMenu && state.layers.length === 1)) {
        return closeMenu(state);
    }
    const popped = pop(state, top.componentId);
    return popped === state ? removeNavigationModal(state, top.componentId) : popped;
}

/** The number of screens and menus that Back can close. */
export const depth = ({layers, openMenu}: NavigationState): number =>
    Math.max(0, layers.flatMap(({screens}) => screens).length - 1) + (openMenu ? 1 : 0);
