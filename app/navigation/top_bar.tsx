/*
 * Draws the bar above one open screen purely from that screen's options and keeps no state of its
 * own. A press goes to `Navigation`, either as a step back or as the screen's key with the
 * button's id, so the same button id can be used on several screens. Glyphs come from a module
 * that is imported on demand.
 */
import {arrowLeft} from '@/components/early_outlines';
import type {GlyphName} from '@/components/icon_glyphs';
import {Pictogram} from '@/components/pictogram';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {late, useLate} from './late';
import {RegisteredScreen} from './registry';
import {Navigation} from './service';
import type {OpenScreen, TopBarButton} from './types';

interface Props {
    screen: OpenScreen;
    /** There is a screen below in the same stack, or a modal to close. */
    canGoBack: boolean;
}

/**
 * The default back arrow doesn't depend on this import, since its outline is imported statically.
 */
const pictograms = late(() => import('@/components/orvic_icon'));

function Icon({name}: {name: GlyphName}) {
    const OrvicIcon = useLate(pictograms)?.OrvicIcon;
    // Draws nothing until the module is there; the button around it already exists with its label
    // and can be pressed.
    return OrvicIcon && <OrvicIcon name={name} />;
}

export function TopBar({screen, canGoBack}: Props) {
    // Must stay above the early return, because React needs the same hooks in each render even
    // when `visible` changes.
    const text = useText();
    const {topBar = {}} = screen.options;
    // Only an explicit `false` hides the bar; a screen without top bar options still gets one.
    if (topBar.visible === false) {
        return null;
    }
    // An empty `leftButtons` list counts as none, so the back button stays; a single left button
    // replaces it.
    const {backButton = {}, leftButtons = [], rightButtons = []} = topBar;
    // Without a title there is no `h1`, so screen readers don't meet an empty heading.
    const Title = topBar.title ? 'h1' : 'div';
    return (
        <header className="nav-bar" style={{background: topBar.background, color: topBar.color}}>
            {canGoBack && !leftButtons.length && backButton.visible !== false && (
                <button
                    type="button"
                    className="nav-bar-button"
                    style={{color: backButton.color}}
                    aria-label={text('mobile.navigation.back')}
                    data-testid={backButton.testID}
                    onClick={() => Navigation.back()}
                >
                    {backButton.icon ? <Icon name={backButton.icon} /> : <Pictogram outline={arrowLeft} />}
                </button>
            )}
            {leftButtons.map(button => (
                <BarButton key={button.id} screenKey={screen.key} button={button} color={topBar.leftButtonColor} />
            ))}
            <Title className="nav-bar-title">
                {topBar.title}
                {topBar.subtitle && <span className="nav-bar-subtitle">{topBar.subtitle}</span>}
            </Title>
            {rightButtons.map(button => (
                <BarButton key={button.id} screenKey={screen.key} button={button} color={topBar.rightButtonColor} />
            ))}
        </header>
    );
}

/** What glyphs mean wherever they stand in a bar. */
const meanings: {[N in GlyphName]?: MessageId} = {
    'arrow-left': 'mobile.navigation.back',
    close: 'mobile.share_extension.error_close',
};

function BarButton({screenKey, button, color}: {screenKey: number; button: TopBarButton; color?: string}) {
    const text = useText();
    const {id, icon, component, accessibilityLabel} = button;
    // The component takes the button's whole place, so the colour, `enabled` and the press handler
    // below don't apply to it.
    if (component) {
        return <RegisteredScreen {...component} />;
    }
    // Last choice for the label: a 'close' glyph with neither label nor text is named by its entry
    // in `meanings`. A button without a glyph gets no label from here, as its visible text names
    // it.
    const meaning = icon && meanings[icon];
    return (
        <button
            type="button"
            className="nav-bar-button"
            style={{color: button.color ?? color}}
            disabled={button.enabled === false}
            aria-label={accessibilityLabel ?? (icon && button.text) ?? (meaning && text(meaning))}
            data-testid={button.testID ?? id}
            onClick={() => Navigation.pressButton({key: screenKey, buttonId: id})}
        >
            {icon ? <Icon name={icon} /> : button.text}
        </button>
    );
}
