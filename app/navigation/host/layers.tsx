import {memo, useRef} from 'react';
import {goesThrough, useDrag} from '@/hooks/use_drag';
import {Navigation} from '../service';
import type {Layer, OpenScreen, Side} from '../types';
import {place} from './motion';
import {usePresence, useWayOut} from './presence';
import {ScreenFrame} from './screen_frame';
import {SideMenu, useMenuDrag} from './side_menu';

interface Props {
    layer: Layer;
    /** No other layer lies above. */
    onTop: boolean;
    leaving: boolean;
    onGone: (key: number) => void;
}

/** The others were covered already. */
const uppermost = (gone: OpenScreen[]) => gone.slice(-1);

/** The screens of a layer, one above the other. */
function Stack({layer, attended}: {layer: Layer; attended: boolean}) {
    const {present, remove} = usePresence(layer.screens, uppermost);
    const [first] = layer.screens;
    const top = layer.screens.at(-1);
    return present.map(({item, leaving}) => (
        <ScreenFrame
            key={item.key}
            screen={item}
            isFirst={item.key === first?.key}
            canGoBack={item.key !== first?.key || layer.kind !== 'root'}
            covered={!leaving && item !== top}
            attended={attended && item === top}
            leaving={leaving}
            onGone={remove}
        />
    ));
}

interface RootProps extends Props {
    openMenu?: Side;
}

export const RootLayer = memo(function RootLayer({layer, openMenu, onTop, leaving, onGone}: RootProps) {
    const element = useRef<HTMLDivElement>(null);
    useWayOut(element, leaving, () => onGone(layer.key));
    const {drag, pulled} = useMenuDrag(element, layer, openMenu);
    return (
        <div
            ref={element}
            className="nav-layer"
            data-kind="root"
            data-leaving={leaving || undefined}
            aria-hidden={leaving}
            {...drag}
        >
            <Stack layer={layer} attended={onTop && !leaving && !openMenu} />
            {(['left', 'right'] as const).map(side => {
                const menu = layer.menus?.[side];
                const open = openMenu === side;
                return (
                    menu && (
                        <SideMenu
                            key={side}
                            side={side}
                            menu={menu}
                            open={open}
                            pulled={pulled === side}
                            attended={onTop && open}
                        />
                    )
                );
            })}
        </div>
    );
});

export const ModalLayer = memo(function ModalLayer({layer, onTop, leaving, onGone}: Props) {
    const element = useRef<HTMLDivElement>(null);
    useWayOut(element, leaving, () => onGone(layer.key));
    const drag = useDrag({
        axis: 'y',
        // A finger on the bar of a screen further up the stack means that screen, not the whole modal.
        begins: ({target}, direction) =>
            direction === 1 &&
            layer.screens.length === 1 &&
            target instanceof Element &&
            target.closest('.bar') !== null,
        onMove: distance => place(element.current, Math.max(0, distance), 'y'),
        onEnd: (distance, speed) => {
            place(element.current);
            if (onTop && !leaving && goesThrough(distance, speed, element.current?.clientHeight ?? 0)) {
                Navigation.back();
            }
        },
    });
    return (
        <div
            ref={element}
            className="nav-layer"
            data-kind={layer.kind}
            data-leaving={leaving || undefined}
            aria-hidden={leaving}
            {...drag}
        >
            <Stack layer={layer} attended={onTop && !leaving} />
        </div>
    );
});
