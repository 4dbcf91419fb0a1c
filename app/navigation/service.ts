import {signal} from '@/utils/emitter';
import type {ScreenId, ScreenProps} from './screens';
import * as transitions from './state';
import type {NavigationState, OpenScreen, ScreenOptions, Side} from './types';

export interface ScreenLayout<N extends ScreenId = ScreenId> {
    name: N;
    /** The screen's id while it is open; its name when left out. */
    componentId?: string;
    passProps?: ScreenProps[N];
    options?: ScreenOptions;
}

interface ScreenEvent {
    componentId: string;
}

interface ButtonEvent {
    /** Of the screen in whose top bar the button stands. */
    key: number;
    buttonId: string;
}

interface BackHandler {
    /** The screen that has it; one without stands above them all. */
    key?: number;
    handle: () => void;
}

/**
 * The open screens, and every way to change them, callable from anywhere in the app. It draws nothing: the host shows
 * the state that it finds here, and the browser's history follows it.
 */
class NavigationService {
    private state = transitions.initialState;
    private keys = 0;
    private backHandlers: BackHandler[] = [];
    private readonly changed = signal();
    private readonly appeared = signal<ScreenEvent>();
    private readonly disappeared = signal<ScreenEvent>();
    private readonly modalDismissed = signal<ScreenEvent>();
    private readonly buttonPressed = signal<ButtonEvent>();

    readonly getState = (): NavigationState => this.state;
    readonly subscribe = this.changed.listen;
    readonly onScreenAppeared = this.appeared.listen;
    readonly onScreenDisappeared = this.disappeared.listen;
    /** Tells the id with which the modal was shown, whoever closed it. */
    readonly onModalDismissed = this.modalDismissed.listen;
    readonly onButtonPressed = this.buttonPressed.listen;
    readonly pressButton = this.buttonPressed.tell;

    setRoot(layout: ScreenLayout, menus: Partial<Record<Side, ScreenLayout>> = {}) {
        const left = menus.left && this.open(menus.left);
        const right = menus.right && this.open(menus.right);
        this.apply(transitions.setRoot(this.state, this.open(layout), {left, right}));
    }

    /** Opens a screen in the stack that holds the one with the given id. */
    push(besideId: string | undefined, layout: ScreenLayout) {
        this.apply(transitions.push(this.state, besideId, this.open(layout)));
    }

    pop(componentId: string) {
        this.apply(transitions.pop(this.state, componentId));
    }

    popToRoot(componentId: string) {
        this.apply(transitions.popToRoot(this.state, componentId));
    }

    showModal(layout: ScreenLayout) {
        this.apply(transitions.showModal(this.state, this.open(layout)));
    }

    dismissModal(componentId: string) {
        this.apply(transitions.dismissModal(this.state, componentId));
    }

    dismissAllModals() {
        this.apply(transitions.dismissAllModals(this.state));
    }

    /** An overlay is no screen that others are opened from: its id says so. */
    showOverlay(layout: ScreenLayout) {
        this.apply(transitions.showOverlay(this.state, this.open({componentId: `!screen-${this.keys}`, ...layout})));
    }

    dismissOverlay(componentId: string) {
        this.apply(transitions.dismissOverlay(this.state, componentId));
    }

    setMenu(side: Side, open: boolean) {
        this.apply(transitions.setMenu(this.state, side, open));
    }

    mergeOptions(componentId: string, options: ScreenOptions) {
        this.apply(transitions.mergeScreenOptions(this.state, componentId, options));
    }

    /** Gives an open screen other properties. False when no such screen is open. */
    setProps<N extends ScreenId>(componentId: N, passProps: ScreenProps[N]): boolean {
        const next = transitions.setProps(this.state, componentId, passProps);
        const isOpen = next !== this.state;
        this.apply(next);
        return isOpen;
    }

    /** The latest handler of the screen on top answers Back in its place. Returns the way to give that up. */
    handleBack(handle: () => void, key?: number): () => void {
        const handler = {key, handle};
        this.backHandlers = [...this.backHandlers, handler];
        this.changed.tell();
        return () => {
            this.backHandlers = this.backHandlers.filter(other => other !== handler);
            this.changed.tell();
        };
    }

    /** One step back, as the top bar's arrow, a drag, the browser and the phone ask for it. */
    back() {
        const handler = this.backHandler();
        if (handler) {
            handler.handle();
        } else {
            this.apply(transitions.back(this.state));
        }
    }

    /** How often Back finds something to do before it leaves the app. */
    backSteps(): number {
        const root = this.state.layers[0]?.screens[0]?.key;
        const answered = new Set(this.backHandlers.map(({key}) => key));
        return transitions.depth(this.state) + (answered.has(undefined) ? 1 : 0) + (root && answered.has(root) ? 1 : 0);
    }

    private backHandler(): BackHandler | undefined {
        const top = transitions.attendedScreen(this.state);
        return (
            this.backHandlers.findLast(({key}) => key === undefined) ??
            this.backHandlers.findLast(({key}) => key === top?.key)
        );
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
        this.changed.tell();

        const missing = <T extends {key: number}>(items: readonly T[], others: readonly T[]) =>
            items.filter(({key}) => !others.some(other => other.key === key));
        const [before, after] = [last, next].map(transitions.visibleScreens) as [OpenScreen[], OpenScreen[]];
        missing(before, after).forEach(this.disappeared.tell);
        missing(after, before).forEach(this.appeared.tell);
        for (const {screens} of missing(last.layers.slice(1), next.layers)) {
            screens.slice(0, 1).forEach(this.modalDismissed.tell);
        }
    }
}

export const Navigation = new NavigationService();
