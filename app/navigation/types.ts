import type {GlyphName} from '@/components/icons/icon_glyphs';
import type {TextValues} from '@/i18n/format_message';
import type {MessageId} from '@/i18n/messages';
import type {ScreenId} from './screens';

/** A text given by its id follows the user's language while the screen is open. */
export type BarText = string | {id: MessageId; values?: TextValues};

export interface TopBarButton {
    id: string;
    text?: BarText;
    /** A glyph of the icon set, in place of the text. */
    icon?: GlyphName;
    /** What a screen reader says of a glyph; "close" and "arrow-left" speak for themselves. */
    accessibilityLabel?: string;
    enabled?: boolean;
    testID?: string;
    /** A screen drawn in the button's place. */
    component?: {name: ScreenId; passProps?: object};
}

export interface TopBarOptions {
    visible?: boolean;
    title?: BarText;
    subtitle?: string;
    backButton?: {visible?: boolean; icon?: GlyphName; testID?: string};
    /** They take the place of the back button. */
    leftButtons?: TopBarButton[];
    rightButtons?: TopBarButton[];
}

export type Side = 'left' | 'right';

export interface ScreenOptions {
    /** The colour behind the screen's content, where that is not the theme's. */
    background?: string;
    topBar?: TopBarOptions;
    /** A drag from the left edge takes the screen back. */
    popGesture?: boolean;
    /** Whether a drag from the edge opens the menu while this screen is in sight. */
    sideMenu?: Partial<Record<Side, {enabled: boolean}>>;
    modal?: {
        /** The screens below stay in sight. */
        overCurrentContext?: boolean;
    };
}

/** A screen that is open. */
export interface OpenScreen {
    /** Tells two openings of one screen apart; later ones have higher keys. */
    key: number;
    componentId: string;
    name: ScreenId;
    passProps: object;
    options: ScreenOptions;
}

export type SideMenus = Partial<Record<Side, OpenScreen>>;

/** Screens one above the other, of which the last is in sight. */
export interface Layer {
    /** That of its first screen. */
    key: number;
    /** The first layer is the root. A sheet leaves what lies below it in sight, a modal hides it. */
    kind: 'root' | 'modal' | 'sheet';
    screens: readonly OpenScreen[];
    menus?: SideMenus;
}

export interface NavigationState {
    layers: readonly Layer[];
    /** Of the root's menus. */
    openMenu?: Side;
    overlays: readonly OpenScreen[];
}
