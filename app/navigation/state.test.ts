/*
 * Checks the navigation operations as plain functions from one state to the next. Each case folds
 * a list of steps over `NO_SCREENS`, and the final state is written as one short string, so a row
 * shows the layers, what is visible and how far Back can go. The last test looks at option merging
 * directly, including which parts of the state keep their identity.
 */
import {expect, it} from 'vitest';
import type {ScreenId} from './screens';
import {
    addNavigationModal,
    back,
    clearNavigationModals,
    depth,
    dockMenu,
    mergeOptions,
    mergeScreenOptions,
    NO_SCREENS,
    pop,
    popToFirstScreen,
    push,
    removeNavigationModal,
    setMenu,
    setRoot,
    topScreen,
    undockMenu,
    visibleScreens,
} from './state';
import type {NavigationState, OpenScreen} from './types';

/**
 * Shared by all cases and not reset, so keys keep rising as `OpenScreen` demands. The expected
 * strings leave them out, so the order of the cases doesn't matter.
 */
let keys = 0;
/**
 * The id equals the name, so opening 'Thread' twice gives two screens with one id and different
 * keys, which the cases about duplicates need. `overCurrentContext` makes `addNavigationModal`
 * choose a sheet instead of a modal.
 */
const screen = (name: ScreenId, overCurrentContext = false): OpenScreen => {
    keys += 1;
    return {key: keys, componentId: name, name, passProps: {}, options: {modal: {overCurrentContext}}};
};

type Step = (state: NavigationState) => NavigationState;

/**
 * Has a left menu because `setMenu` ignores a side without one. As a later step it also shows what
 * a new root drops (layers, open menu) and keeps (docked side).
 */
const root: Step = state => setRoot(state, screen('Channel'), {left: screen('MainSidebar')});
const pushed =
    (name: ScreenId): Step =>
    state =>
        push(state, screen(name));
const modal =
    (name: ScreenId): Step =>
    state =>
        addNavigationModal(state, screen(name));
const sheet =
    (name: ScreenId): Step =>
    state =>
        addNavigationModal(state, screen(name, true));
const menu: Step = state => setMenu(state, 'left', true);

/**
 * Closes the left menu if it is open before docking it, so docking after `menu` brings the depth
 * from 1 back to 0.
 */
const dock: Step = state => dockMenu(state, 'left');

const names = (screens: readonly OpenScreen[]) => screens.map(({name}) => name).join('>');

/** The layers from the root up, the visible screens, and the number of steps that Back can take. */
const describeState = (state: NavigationState) =>
    `${state.layers.map(({screens}) => names(screens)).join(' | ')}; ${names(visibleScreens(state))}; ${depth(state)}`;

// Each row has a title, the steps after `root`, and the expected layers, visible screens and
// depth. With `menu` and then `modal('CustomStatus')`, two screens less one, plus one for the open
// menu, give 2; the menu isn't listed as visible because the modal hides the root layer.
it.each<[string, Step[], string]>([
    ['a pushed screen covers its stack', [pushed('Thread')], 'Channel>Thread; Thread; 1'],
    ['a push into the root closes its menu', [menu, pushed('Thread')], 'Channel>Thread; Thread; 1'],
    [
        'closing a screen closes those above it',
        [pushed('Settings'), pushed('About'), s => pop(s, 'Settings')],
        'Channel; Channel; 0',
    ],
    ['the first screen of a layer stays', [s => pop(s, 'Channel')], 'Channel; Channel; 0'],
    [
        'a screen that is open twice is closed once',
        [pushed('Thread'), modal('Search'), pushed('Thread'), s => pop(s, 'Thread')],
        'Channel>Thread | Search; Search; 2',
    ],
    [
        'only the top layer goes back to its first screen',
        [pushed('Thread'), modal('Search'), pushed('Thread'), s => popToFirstScreen(s)],
        'Channel>Thread | Search; Search; 2',
    ],
    [
        'the screen below a sheet stays visible',
        [pushed('Thread'), sheet('PostOptions')],
        'Channel>Thread | PostOptions; Thread>PostOptions; 2',
    ],
    [
        'a modal is closed by the id of any screen in it',
        [modal('Settings'), pushed('About'), s => removeNavigationModal(s, 'About')],
        'Channel; Channel; 0',
    ],
    ['the root is not closed as a modal', [s => removeNavigationModal(s, 'Channel')], 'Channel; Channel; 0'],
    [
        'all modals are closed at once',
        [modal('Settings'), sheet('PostOptions'), clearNavigationModals],
        'Channel; Channel; 0',
    ],
    ['a menu stays open under a modal', [menu, modal('CustomStatus')], 'Channel | CustomStatus; CustomStatus; 2'],
    ['Back closes the modal before the menu', [menu, modal('CustomStatus'), back], 'Channel; Channel>MainSidebar; 1'],
    [
        "Back closes a modal's screens first",
        [modal('Settings'), pushed('About'), back],
        'Channel | Settings; Settings; 1',
    ],
    [
        'a docked menu stays visible beside the top screen',
        [dock, pushed('Thread')],
        'Channel>Thread; Thread>MainSidebar; 1',
    ],
    ['a docked menu needs no opening', [menu, dock, menu], 'Channel; Channel>MainSidebar; 0'],
    ['a docked menu becomes an open drawer', [dock, s => undockMenu(s, true)], 'Channel; Channel>MainSidebar; 1'],
    ['a docked menu becomes a closed drawer', [dock, s => undockMenu(s, false)], 'Channel; Channel; 0'],
    ['a new root keeps its menu docked', [dock, root], 'Channel; Channel>MainSidebar; 0'],
    ['a new root closes everything', [pushed('Thread'), modal('Search'), menu, root], 'Channel; Channel; 0'],
])('%s', (_name, steps, expected) => {
    // `root` runs first in each case, so every row starts from 'Channel' with its menu closed.
    expect(describeState([root, ...steps].reduce((state, step) => step(state), NO_SCREENS))).toBe(expected);
});

it('merges options deeply, into the top screen with the id only', () => {
    // Leaves 'Thread' open in both layers: Channel>Thread below, Search>Thread on top.
    const open = [root, pushed('Thread'), modal('Search'), pushed('Thread')].reduce((s, step) => step(s), NO_SCREENS);
    const titled = mergeScreenOptions(open, 'Thread', {topBar: {title: 'Thread'}});
    // `toBe` compares identity: the lower 'Thread' is not just equal, its layer is the very same
    // object.
    expect(titled.layers[0]).toBe(open.layers[0]);
    expect(topScreen(titled)?.options).toEqual({modal: {overCurrentContext: false}, topBar: {title: 'Thread'}});
    // Lists don't count as records, so `[3]` replaces `[1, 2]` whole instead of being merged by
    // position.
    expect(mergeOptions({a: {b: 1, list: [1, 2]}, c: 3}, {a: {b: 2, list: [3]}, c: 3})).toEqual({
        a: {b: 2, list: [3]},
        c: 3,
    });
});
