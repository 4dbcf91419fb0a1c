/*
 * Turns the `topBar` options of a screen into a `TopBar`. Presses go to `Navigation` with the key
 * of the screen and the id of the button. The icons are in a module of their own: a bar doesn't
 * wait for it, and the icons fill in when it arrives. `prepareIcons` starts the same load earlier,
 * since both go through one `iconModule`.
 */
import {arrowLeft} from '@/components/icons/early_outlines';
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {Pictogram} from '@/components/icons/pictogram';
import {TopBar} from '@/components/kit/top_bar';
import {useText} from '@/i18n/use_text';
import {lazyModule, useLazyModule} from '../lazy_module';
import {RegisteredScreen} from '../registry';
import {Navigation} from '../service';
import type {BarText, OpenScreen, TopBarButton} from '../types';

interface Props {
    screen: OpenScreen;
    /** Whether there is a screen below, or a modal to close. */
    canGoBack: boolean;
}

/**
 * Created once, outside the components, because `useLazyModule` subscribes and loads by the
 * identity of its functions. An object made during rendering would load anew each time.
 */
const iconModule = lazyModule(() => import('@/components/icons/orvic_icon'));

/** Loads the icons before the first bar with buttons is shown. */
export const prepareIcons = (): Promise<void> => iconModule.preload().catch(() => undefined);

function Icon({name}: {name: GlyphName}) {
    // Undefined until the module is there, so the button is empty for that time. If loading fails
    // for good, the hook throws here, and the error goes to the nearest boundary.
    const OrvicIcon = useLazyModule(iconModule)?.OrvicIcon;
    return OrvicIcon && <OrvicIcon name={name} />;
}

/** Returns a function that translates the texts of bars. */
export function useBarText() {
    const text = useText();
    // A plain string is shown as it is, and a missing text stays undefined.
    return (given?: BarText) => (typeof given === 'object' ? text(given.id, given.values) : given);
}

function BarButton({screenKey, button}: {screenKey: number; button: TopBarButton}) {
    const text = useText();
    const {id, icon, component, accessibilityLabel} = button;
    const label = useBarText()(button.text);
    // A registered component replaces the whole button, so `icon`, `text` and `enabled` have no
    // effect on it.
    if (component) {
        return <RegisteredScreen {...component} />;
    }
    // The last choice for the name of an icon button, after `accessibilityLabel` and the button's
    // text.
    const glyphName = icon === 'close' ? text('mobile.share_extension.error_close') : undefined;
    return (
        <button
            type="button"
            className={icon ? 'icon-button' : 'button'}
            disabled={button.enabled === false}
            aria-label={accessibilityLabel ?? (icon && label) ?? glyphName}
            data-testid={button.testID ?? id}
            onClick={() => Navigation.pressButton({key: screenKey, buttonId: id})}
        >
            {icon ? <Icon name={icon} /> : label}
        </button>
    );
}

/** The top bar that the options of a screen define. Without buttons on the left, it has Back if `canGoBack`. */
export function ScreenTopBar({screen, canGoBack}: Props) {
    const text = useText();
    const barText = useBarText();
    const {topBar = {}} = screen.options;
    // Only an explicit `false` hides the bar. A screen without `topBar` options still gets one,
    // with Back if `canGoBack`.
    if (topBar.visible === false) {
        return null;
    }
    const {leftButtons = [], rightButtons = []} = topBar;
    const draw = (button: TopBarButton) => <BarButton key={button.id} screenKey={screen.key} button={button} />;
    const left = leftButtons.length
        ? leftButtons.map(draw)
        : canGoBack && (
              <button
                  type="button"
                  className="icon-button"
                  aria-label={text('mobile.navigation.back')}
                  data-testid="screen.back.button"
                  onClick={() => Navigation.back()}
              >
                  <Pictogram outline={arrowLeft} />
              </button>
          );
    return (
        <TopBar title={barText(topBar.title)} subtitle={topBar.subtitle} left={left} right={rightButtons.map(draw)} />
    );
}
