import {useEffect, useRef, useSyncExternalStore} from 'react';
import {followHistory} from '../history';
import {ModalLayer, RootLayer} from './layers';
import './navigation.css';
import {Navigation} from '../service';
import {usePresence} from './presence';
import {ScreenContent} from './screen_content';

/** The Escape key closes menus and modals. */
function followEscape(): () => void {
    const onKeyDown = (event: KeyboardEvent) => {
        const {layers, openMenu} = Navigation.getState();
        if (event.key === 'Escape' && !event.defaultPrevented && (layers.length > 1 || openMenu)) {
            Navigation.back();
        }
    };
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
}

/** Draws every open screen, one layer above the other. */
export function NavigationHost() {
    const {layers, openMenu, overlays} = useSyncExternalStore(Navigation.subscribe, Navigation.getState);
    const {present, remove} = usePresence(layers);
    const host = useRef<HTMLDivElement>(null);
    useEffect(followHistory, []);
    useEffect(followEscape, []);
    useEffect(() => {
        // What is open from the start stands there at once, what comes later moves in.
        host.current?.setAttribute('data-moving', '');
    }, []);
    return (
        <div ref={host} className="nav-host">
            {present.map(({item, leaving}) => {
                const Frame = item.kind === 'root' ? RootLayer : ModalLayer;
                return (
                    <Frame
                        key={item.key}
                        layer={item}
                        openMenu={leaving ? undefined : openMenu}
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
