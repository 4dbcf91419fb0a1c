import {isComposing, keepAboveKeyboard} from '@platform/keyboard';
import {type PointerEvent, useEffect, useRef, useSyncExternalStore} from 'react';
import {ignoreNextClick} from '@/hooks/use_press';
import {syncHistory} from '../history';
import {isBesideMenu, ModalLayer, RootLayer} from './layers';
import './navigation.css';
import {handlePaneKeys} from '../panes';
import {Navigation} from '../service';
import {depth} from '../state';
import {usePresence} from './animations';
import {handleRemovedFocus} from './focus';
import {ScreenContent} from './screen_content';

/** Closes with the Escape key what Back closes. Only Back can leave the app. */
function handleEscape(): () => void {
    const onKeyDown = (event: KeyboardEvent) => {
        const isEscape = event.key === 'Escape' && !isComposing(event);
        if (isEscape && !event.defaultPrevented && depth(Navigation.getState()) > 0) {
            Navigation.back();
        }
    };
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
}

/**
 * Ignores the whole touch if it began while the screen blocked touches (see the style sheet). Otherwise, its click could
 * open what is below, or take the focus from the text field that was touched.
 */
function ignoreBlockedTouch(event: PointerEvent): void {
    if ((event.target as Element).matches('.nav-layer, .nav-screen, .nav-menu-panel')) {
        event.preventDefault();
        ignoreNextClick();
    }
}

/** Renders all open screens and side menus, and handles the browser's Back, Escape, and F6 between panes. */
export function NavigationHost() {
    const {layers, openMenu, dockedMenu, overlays} = useSyncExternalStore(Navigation.subscribe, Navigation.getState);
    const {present, remove} = usePresence(layers);
    const host = useRef<HTMLDivElement>(null);
    useEffect(syncHistory, []);
    useEffect(handleEscape, []);
    useEffect(handlePaneKeys, []);
    useEffect(handleRemovedFocus, []);
    useEffect(() => (host.current ? keepAboveKeyboard(host.current) : undefined), []);
    useEffect(() => {
        // Animates the screens that are opened from now on, but not the first one.
        host.current?.setAttribute('data-moving', '');
    }, []);
    const isMenuFree = layers.slice(1).every(isBesideMenu);
    return (
        <div ref={host} className="nav-host" onPointerDown={ignoreBlockedTouch}>
            {present.map(({item, isLeaving}) => {
                const Frame = item.kind === 'root' ? RootLayer : ModalLayer;
                return (
                    <Frame
                        key={item.key}
                        layer={item}
                        openMenu={isLeaving ? undefined : openMenu}
                        dockedMenu={dockedMenu}
                        isMenuFree={isMenuFree}
                        isOnTop={item === layers.at(-1)}
                        isLeaving={isLeaving}
                        onGone={remove}
                    />
                );
            })}
            {overlays.map(overlay => (
                <div key={overlay.key} className="nav-overlay" data-screen={overlay.name}>
                    <ScreenContent screen={overlay} rendersAtOnce />
                </div>
            ))}
        </div>
    );
}
