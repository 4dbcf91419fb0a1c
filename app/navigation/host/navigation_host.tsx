import {useEffect, useRef, useSyncExternalStore} from 'react';
import {syncHistory} from '../history';
import {isBesideMenu, ModalLayer, RootLayer} from './layers';
import './navigation.css';
import {handlePaneKeys} from '../panes';
import {Navigation} from '../service';
import {usePresence} from './animations';
import {ScreenContent} from './screen_content';

/** Closes menus and modals with the Escape key. */
function handleEscape(): () => void {
    const onKeyDown = (event: KeyboardEvent) => {
        const canClose = Navigation.hasModalsOpened() || Navigation.getState().openMenu;
        if (event.key === 'Escape' && !event.defaultPrevented && canClose) {
            Navigation.back();
        }
    };
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
}

/** Renders all open screens. */
export function NavigationHost() {
    const {layers, openMenu, dockedMenu, overlays} = useSyncExternalStore(Navigation.subscribe, Navigation.getState);
    const {present, remove} = usePresence(layers);
    const host = useRef<HTMLDivElement>(null);
    useEffect(syncHistory, []);
    useEffect(handleEscape, []);
    useEffect(handlePaneKeys, []);
    useEffect(() => {
        // Animates the screens that are opened from now on, but not the first one.
        host.current?.setAttribute('data-moving', '');
    }, []);
    const isMenuFree = layers.slice(1).every(isBesideMenu);
    return (
        <div ref={host} className="nav-host">
            {present.map(({item, leaving}) => {
                const Frame = item.kind === 'root' ? RootLayer : ModalLayer;
                return (
                    <Frame
                        key={item.key}
                        layer={item}
                        openMenu={leaving ? undefined : openMenu}
                        dockedMenu={dockedMenu}
                        isMenuFree={isMenuFree}
                        onTop={item === layers.at(-1)}
                        leaving={leaving}
                        onGone={remove}
                    />
                );
            })}
            {overlays.map(overlay => (
                <div key={overlay.key} className="nav-overlay">
                    <ScreenContent screen={overlay} atOnce />
                </div>
            ))}
        </div>
    );
}
