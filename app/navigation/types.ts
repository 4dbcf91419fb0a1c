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
    /** Names the glyph for screen readers. "close" has a name already. */
    accessibilityLabel?: string;
    enabled?: boolean;
    testID?: string;
    /** A screen that is shown in place of the button. */
    component?: {name: ScreenId; passProps?: object};
}

export interface TopBarOptions {
    visible?: boolean;
    title?: BarText;
    subtitle?: string;
    /** Replace the back button. */
    leftButtons?: TopBarButton[];
    rightButtons?: TopBarButton[];
}

export type Side = 'left' | 'right';

export interface ScreenOptions {
    /** The background of the screen, if not the theme's. */
    background?: string;
    topBar?: TopBarOptions;
    /** Whether a swipe from the edge opens the menu while this screen is visible. */
    sideMenu?: Partial<Record<Side, {enabled: boolean}>>;
    modal?: {
        /** Whether the screens below stay visible. */
        overCurrentContext?: boolean;
        /** Whether a docked side menu stays in use. */
        besideMenu?: boolean;
    };
}

export interface OpenScreen {
    /** Unique for each opened screen, and higher for later ones. */
    key: number;
    componentId: string;
    name: ScreenId;
    passProps: object;
    options: ScreenOptions;
}

export type SideMenus = Partial<Record<Side, OpenScreen>>;

/** A stack of screens, of which the last one is visible. */
export interface Layer {
    /** The key of the first screen. */
    key: number;
    /** The first layer is the root. A modal hides the layers below it, a sheet doesn't. */
    kind: 'root' | 'modal' | 'sheet';
    screens: readonly OpenScreen[];
    menus?: SideMenus;
}

export interface NavigationState {
    layers: readonly Layer[];
    /** The open side menu of the root. */
    openMenu?: Side;
    /** The side menu that is shown beside the root's screens, and needs no opening. */
    dockedMenu?: 'left';
    overlays: readonly OpenScreen[];
}
