import {currentAppState} from '@platform/app_state';
import {signal} from '@/utils/emitter';
import type {ScreenId, ScreenProps} from './screens';
import * as transitions from './state';
import type {NavigationState, OpenScreen, ScreenOptions, Side} from './types';

export interface ScreenLayout<N extends ScreenId = ScreenId> {
    name: N;
    /** The id of the open screen. The name if left out. */
    componentId?: string;
    passProps?: ScreenProps[N];
    options?: ScreenOptions;
}

interface ScreenEvent {
    componentId: string;
}

interface ButtonEvent {
    /** The key of the screen whose top bar has the button. */
    key: number;
    buttonId: string;
}

export interface BackOptions {
    /** Whether it handles only the Back of the browser or phone, not the top bar's arrow, drags and Escape. */
    isForBrowser?: boolean;
    /** Whether the other handlers of the screen come first. Otherwise, the last one that was added does. */
    isFallback?: boolean;
}

interface BackHandler extends BackOptions {
    /** The key of the screen that handles Back. A dialog, which has no key, comes before all screens. */
    key?: number;
    handle: () => void;
}

class NavigationService {
    private state = transitions.NO_SCREENS;
    private keys = 0;
    private backHandlers: BackHandler[] = [];
    private readonly changed = signal();
    private readonly appeared = signal<ScreenEvent>();
    private readonly disappeared = signal<ScreenEvent>();
    private readonly buttonPressed = signal<ButtonEvent>();
    /** The last press on a button, if the screen was still loading and could not handle it. */
    private missedPress?: ButtonEvent;

    readonly getState = (): NavigationState => this.state;
    readonly subscribe = this.changed.listen;
    readonly onScreenAppeared = this.appeared.listen;
    readonly onScreenDisappeared = this.disappeared.listen;

    /** The ids of the open screens, the top one first. */
    get navigationComponentIdStack(): string[] {
        return this.state.layers.flatMap(({screens}) => screens.map(({componentId}) => componentId)).reverse();
    }

    /** The id of the screen or drawer that the user is looking at. */
    getNavigationTopComponentId(): string | undefined {
        return transitions.topScreen(this.state)?.componentId;
    }

    /** Whether a modal or sheet is open. Overlays don't count. */
    hasModalsOpened(): boolean {
        return this.state.layers.length > 1;
    }

    setRoot(layout: ScreenLayout, menus: Partial<Record<Side, ScreenLayout>> = {}) {
        const left = menus.left && this.open(menus.left);
        const right = menus.right && this.open(menus.right);
        this.apply(transitions.setRoot(this.state, this.open(layout), {left, right}));
    }

    push(layout: ScreenLayout) {
        this.apply(transitions.push(this.state, this.open(layout)));
    }

    pop(componentId: string) {
        this.apply(transitions.pop(this.state, componentId));
    }

    popToRoot() {
        this.apply(transitions.popToFirstScreen(this.state));
    }

    showModal(layout: ScreenLayout) {
        this.apply(transitions.addNavigationModal(this.state, this.open(layout)));
    }

    dismissModal(componentId: string) {
        this.apply(transitions.removeNavigationModal(this.state, componentId));
    }

    dismissAllModals() {
        this.apply(transitions.clearNavigationModals(this.state));
    }

    /** Overlays get generated ids, as one screen can be shown in several of them. */
    showOverlay(layout: ScreenLayout) {
        this.apply(transitions.addOverlay(this.state, this.open({componentId: `!screen-${this.keys}`, ...layout})));
    }

    dismissOverlay(componentId: string) {
        this.apply(transitions.removeOverlay(this.state, componentId));
    }

    dismissAllOverlays() {
        this.apply(transitions.clearOverlays(this.state));
    }

    setMenu(side: Side, open: boolean) {
        this.apply(transitions.setMenu(this.state, side, open));
    }

    dockMenu(side: 'left') {
        this.apply(transitions.dockMenu(this.state, side));
    }

    undockMenu(isOpen: boolean) {
        this.apply(transitions.undockMenu(this.state, isOpen));
    }

    mergeOptions(componentId: string, options: ScreenOptions) {
        this.apply(transitions.mergeScreenOptions(this.state, componentId, options));
    }

    /** Replaces the properties of an open screen. Returns false if it is not open. */
    setProps<N extends ScreenId>(componentId: N, passProps: ScreenProps[N]): boolean {
        const next = transitions.setProps(this.state, componentId, passProps);
        const isOpen = next !== this.state;
        this.apply(next);
        return isOpen;
    }

    pressButton(event: ButtonEvent) {
        this.missedPress = event;
        this.buttonPressed.notify(event);
    }

    /** Handles presses on the buttons in a screen's top bar. Returns a function that ends this. */
    handleButtons(key: number, handle: (buttonId: string) => void): () => void {
        const onPress = (event?: ButtonEvent) => {
            if (event?.key === key) {
                this.missedPress = undefined;
                handle(event.buttonId);
            }
        };
        onPress(this.missedPress);
        return this.buttonPressed.listen(onPress);
    }

    /** Lets a screen handle Back itself while it is on top. Returns a function that removes the handler. */
    handleBack(handle: () => void, key?: number, options: BackOptions = {}): () => void {
        const handler = {...options, key, handle};
        this.backHandlers = options.isFallback ? [handler, ...this.backHandlers] : [...this.backHandlers, handler];
        this.changed.notify();
        return () => {
            this.backHandlers = this.backHandlers.filter(other => other !== handler);
            this.changed.notify();
        };
    }

    /**
     * Goes one step back, for the top bar's arrow, drags, Escape, and the browser's or the phone's Back. Does nothing while
     * the app is locked, because the user can't see what that would close.
     */
    back({isFromBrowser = false} = {}) {
        if (currentAppState() === 'background') {
            return;
        }
        const handler = this.backHandler(isFromBrowser);
        if (handler) {
            handler.handle();
        } else {
            this.apply(transitions.back(this.state));
        }
    }

    /** The number of steps that Back can take before it leaves the app. */
    backSteps(): number {
        const root = this.state.layers[0]?.screens[0]?.key;
        const handled = new Set(this.backHandlers.map(({key}) => key));
        return transitions.depth(this.state) + (handled.has(undefined) ? 1 : 0) + (root && handled.has(root) ? 1 : 0);
    }

    private backHandler(isFromBrowser: boolean): BackHandler | undefined {
        const top = transitions.topScreen(this.state);
        const handlers = this.backHandlers.filter(({isForBrowser}) => isFromBrowser || !isForBrowser);
        return handlers.findLast(({key}) => key === undefined) ?? handlers.findLast(({key}) => key === top?.key);
    }

    private open({name, componentId = name, passProps = {}, options = {}}: ScreenLayout): OpenScreen {
        this.keys += 1;
        return {key: this.keys, componentId, name, passProps, options};
    }

    private apply(next: NavigationState) {
        const last = this.state;
        if (next === last) {
            return;
        }
        this.state = next;
        this.changed.notify();

        const before = transitions.visibleScreens(last);
        const after = transitions.visibleScreens(next);
        const without = (screens: OpenScreen[], others: OpenScreen[]) =>
            screens.filter(({key}) => !others.some(other => other.key === key));
        without(before, after).forEach(this.disappeared.notify);
        without(after, before).forEach(this.appeared.notify);
    }
}

/**
 * Holds the open screens, and opens and closes them as the functions in `state.ts` describe. `NavigationHost` renders
 * the screens, and `syncHistory` keeps the browser's history in step.
 */
export const Navigation = new NavigationService();
