import {memo, useRef} from 'react';
import {isDragCompleted, useDrag} from '@/hooks/use_drag';
import {Navigation} from '../service';
import type {Layer, OpenScreen, Side} from '../types';
import {setDragOffset, useExitAnimation, usePresence} from './animations';
import {ScreenFrame} from './screen_frame';
import {SideMenu, useMenuDrag} from './side_menu';

/** Whether the docked menu can be used while the layer is open. */
export const isBesideMenu = ({screens}: Layer): boolean => screens[0]?.options.modal?.besideMenu === true;

interface Props {
    layer: Layer;
    /** Whether this is the top layer. */
    isOnTop: boolean;
    isLeaving: boolean;
    dockedMenu?: Side;
    onGone: (key: number) => void;
}

/** Of several closed screens, only the top one was visible. */
const getTop = (closed: OpenScreen[]) => closed.slice(-1);

function Stack({layer, isActive}: {layer: Layer; isActive: boolean}) {
    const {present, remove} = usePresence(layer.screens, getTop);
    const [first] = layer.screens;
    const top = layer.screens.at(-1);
    return present.map(({item, isLeaving}) => (
        <ScreenFrame
            key={item.key}
            screen={item}
            isFirst={item.key === first?.key}
            canGoBack={item.key !== first?.key || layer.kind !== 'root'}
            isCovered={!isLeaving && item !== top}
            isActive={isActive && item === top}
            isLeaving={isLeaving}
            onGone={remove}
        />
    ));
}

interface RootProps extends Props {
    openMenu?: Side;
    /** Whether the layers above leave the docked menu in use. */
    isMenuFree: boolean;
}

/** The lowest layer: the main screen, or that of the sign-in, the screens pushed onto it, and the side menus. */
export const RootLayer = memo(function RootLayer(props: RootProps) {
    const {layer, openMenu, dockedMenu, isMenuFree, isOnTop, isLeaving, onGone} = props;
    const element = useRef<HTMLDivElement>(null);
    useExitAnimation(element, isLeaving, () => onGone(layer.key));
    const {drag, dragged} = useMenuDrag(element, layer, openMenu, dockedMenu);
    const drawMenu = (side: Side) => {
        const menu = layer.menus?.[side];
        const isOpen = openMenu === side;
        const isDocked = dockedMenu === side;
        return (
            menu && (
                <SideMenu
                    side={side}
                    menu={menu}
                    isOpen={isOpen}
                    isDocked={isDocked}
                    isDragged={dragged === side}
                    isActive={isDocked ? isMenuFree && !openMenu && !isLeaving : isOnTop && isOpen}
                />
            )
        );
    };
    return (
        <div
            ref={element}
            className="nav-layer"
            data-kind="root"
            data-leaving={isLeaving || undefined}
            aria-hidden={isLeaving}
            {...drag}
        >
            {drawMenu('left')}
            <Stack layer={layer} isActive={isOnTop && !isLeaving && !openMenu} />
            {drawMenu('right')}
        </div>
    );
});

/** A modal or sheet with its screens. Dragging the top bar of its first screen down closes it. */
export const ModalLayer = memo(function ModalLayer({layer, dockedMenu, isOnTop, isLeaving, onGone}: Props) {
    const element = useRef<HTMLDivElement>(null);
    useExitAnimation(element, isLeaving, () => onGone(layer.key));
    const drag = useDrag({
        axis: 'y',
        // Only the first screen's top bar closes the modal.
        canBegin: ({target}, direction) =>
            direction === 1 &&
            layer.screens.length === 1 &&
            target instanceof Element &&
            target.closest('.bar') !== null,
        onMove: distance => setDragOffset(element.current, Math.max(0, distance), 'y'),
        onEnd: (distance, speed) => {
            setDragOffset(element.current);
            if (isOnTop && !isLeaving && isDragCompleted(distance, speed, element.current?.clientHeight ?? 0)) {
                Navigation.back();
            }
        },
    });
    return (
        <div
            ref={element}
            className="nav-layer"
            data-kind={layer.kind}
            data-beside={(dockedMenu && isBesideMenu(layer)) || undefined}
            data-leaving={isLeaving || undefined}
            aria-hidden={isLeaving}
            {...drag}
        >
            <Stack layer={layer} isActive={isOnTop && !isLeaving} />
        </div>
    );
});
