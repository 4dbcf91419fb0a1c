import type {NavigationState, OpenScreen, ScreenOptions, Side, SideMenus} from './types';

/* What each step does to the open screens. Every function hands back the given state when there is nothing to do. */

export const initialState: NavigationState = {layers: [], overlays: []};

const isRecord = (value: unknown): value is object =>
    typeof value === 'object' && value !== null && !Array.isArray(value);

/** Lays options over options, record by record; lists are replaced whole. */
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

/** Where the uppermost screen with the id lies. */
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

export const setRoot = (state: NavigationState, screen: OpenScreen, menus?: SideMenus): NavigationState => ({
    layers: [{key: screen.key, kind: 'root', screens: [screen], menus}],
    overlays: state.overlays,
});

/** Puts a screen into the stack that holds the one with the given id, or else into the uppermost stack. */
export function push(state: NavigationState, besideId: string | undefined, screen: OpenScreen): NavigationState {
    const index = (besideId ? placeOf(state, besideId)?.layer : undefined) ?? state.layers.length - 1;
    return changeScreens(index === 0 ? closeMenu(state) : state, index, screens => [...screens, screen]);
}

/** Takes a screen away with all that lies above it in its stack. The first of a stack stays. */
export function pop(state: NavigationState, componentId: string): NavigationState {
    const place = placeOf(state, componentId);
    return place?.position ? changeScreens(state, place.layer, screens => screens.slice(0, place.position)) : state;
}

export function popToRoot(state: NavigationState, componentId: string): NavigationState {
    const place = placeOf(state, componentId);
    return place
        ? changeScreens(state, place.layer, screens => (screens.length > 1 ? screens.slice(0, 1) : screens))
        : state;
}

export function showModal(state: NavigationState, screen: OpenScreen): NavigationState {
    const kind = screen.options.modal?.overCurrentContext ? 'sheet' : 'modal';
    return {...state, layers: [...state.layers, {key: screen.key, kind, screens: [screen]}]};
}

/** Closes the modal that holds the screen, wherever in its stack that lies. */
export function dismissModal(state: NavigationState, componentId: string): NavigationState {
    const index = placeOf(state, componentId)?.layer;
    return index ? {...state, layers: state.layers.toSpliced(index, 1)} : state;
}

export const dismissAllModals = (state: NavigationState): NavigationState =>
    state.layers.length > 1 ? {...state, layers: state.layers.slice(0, 1)} : state;

export const showOverlay = (state: NavigationState, screen: OpenScreen): NavigationState => ({
    ...state,
    overlays: [...state.overlays, screen],
});

export function dismissOverlay(state: NavigationState, componentId: string): NavigationState {
    const overlays = state.overlays.filter(overlay => overlay.componentId !== componentId);
    return overlays.length === state.overlays.length ? state : {...state, overlays};
}

export function setMenu(state: NavigationState, side: Side, open: boolean): NavigationState {
    if (!open) {
        return state.openMenu === side ? closeMenu(state) : state;
    }
    return state.layers[0]?.menus?.[side] && state.openMenu !== side ? {...state, openMenu: side} : state;
}

/** Changes the uppermost screen with the id. */
function changeScreen(
    state: NavigationState,
    componentId: string,
    change: (screen: OpenScreen) => OpenScreen,
): NavigationState {
    const place = placeOf(state, componentId);
    const changeIt = (screen: OpenScreen, position: number) => (position === place?.position ? change(screen) : screen);
    return place ? changeScreens(state, place.layer, screens => screens.map(changeIt)) : state;
}

/** Changes how a screen looks. */
export const mergeScreenOptions = (
    state: NavigationState,
    componentId: string,
    options: ScreenOptions,
): NavigationState =>
    changeScreen(state, componentId, screen => ({...screen, options: mergeOptions(screen.options, options)}));

/** Gives a screen other properties in place of its own. */
export const setProps = (state: NavigationState, componentId: string, passProps: object): NavigationState =>
    changeScreen(state, componentId, screen => ({...screen, passProps}));

/** The screens in sight, lowest first. */
export function visibleScreens({layers, openMenu, overlays}: NavigationState): OpenScreen[] {
    const lowest = Math.max(
        0,
        layers.findLastIndex(({kind}) => kind !== 'sheet'),
    );
    const menu = lowest === 0 && openMenu && layers[0]?.menus?.[openMenu];
    const [first, ...above] = layers.slice(lowest).flatMap(({screens}) => screens.slice(-1));
    return [first, menu || undefined, ...above, ...overlays].filter(screen => screen !== undefined);
}

/** The screen that the user is dealing with. */
export const attendedScreen = ({layers, openMenu}: NavigationState): OpenScreen | undefined =>
    openMenu && layers.length === 1 ? layers[0]?.menus?.[openMenu] : layers.at(-1)?.screens.at(-1);

/** What Back does: it closes the open menu, the screen on top, or the modal that has no other screen. */
export function back(state: NavigationState): NavigationState {
    const top = attendedScreen(state);
    if (!top || (state.openMenu && state.layers.length === 1)) {
        return closeMenu(state);
    }
    const popped = pop(state, top.componentId);
    return popped === state ? dismissModal(state, top.componentId) : popped;
}

/** How many steps Back can take before it leaves the app. */
export const depth = ({layers, openMenu}: NavigationState): number =>
    Math.max(0, layers.flatMap(({screens}) => screens).length - 1) + (openMenu ? 1 : 0);
