import {type RefObject, useEffect, useRef, useState} from 'react';
import {type Direction, isDragCompleted, useDrag} from '@/hooks/use_drag';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {AppEventEmitter} from '@/model/events';
import {Navigation} from '../service';
import type {Layer, OpenScreen, Side} from '../types';
import {useActiveFocus, useInert} from './focus';
import {ScreenContent} from './screen_content';
import {isEdgeSwipe} from './screen_frame';
import {ThrottledStore} from './throttled_store';

interface Props {
    side: Side;
    menu: OpenScreen;
    isOpen: boolean;
    /** Whether the menu is shown beside the screens. */
    isDocked: boolean;
    /** Whether the menu is being dragged, and visible because of that. */
    isDragged: boolean;
    /** Whether the user can reach the menu now. It is inert while it is closed or behind something else. */
    isActive: boolean;
}

const names: Record<Side, MessageId> = {left: 'mobile.channel_list.channels', right: 'mobile.routes.settings'};

/** A side menu, either as a drawer above the screens or docked beside them. */
export function SideMenu({side, menu, isOpen, isDocked, isDragged, isActive}: Props) {
    const text = useText();
    const panel = useRef<HTMLElement>(null);
    const inert = useInert(panel, !isActive);
    useActiveFocus(panel, isOpen && isActive && !inert);
    // Effects run after the next frame. By then, the docked sidebar has the changes that the closed menu made to the store.
    useEffect(() => {
        if (isDocked && !inert) {
            AppEventEmitter.emit('MAIN_SIDEBAR_UNCOVERED');
        }
    }, [isDocked, inert]);
    return (
        <div
            className="nav-menu"
            data-side={side}
            data-open={isOpen || undefined}
            data-docked={isDocked || undefined}
            aria-hidden={inert}
            inert={inert}
            {...(isDocked ? {} : {role: 'dialog', 'aria-label': text(names[side])})}
        >
            <button
                type="button"
                className="nav-menu-shade"
                aria-label={text('mobile.navigation.close_menu')}
                tabIndex={-1}
                onClick={() => Navigation.setMenu(side, false)}
            />
            <section
                ref={panel}
                className="nav-menu-panel"
                data-screen={menu.name}
                // Without a name, screen readers would read all of it when it gets the focus.
                aria-label={text(names[side])}
                tabIndex={-1}
                data-pane={isDocked || undefined}
            >
                <ThrottledStore isVisible={isOpen || isDragged} isDocked={isDocked}>
                    <ScreenContent screen={menu} />
                </ThrottledStore>
            </section>
        </div>
    );
}

/** The direction of the swipe that opens each menu. */
const openDirection: Record<Side, Direction> = {left: 1, right: -1};

/** Shows a menu partly open while it is dragged. Without a share, it goes back to its place in the style sheet. */
function setOpenShare(menu: Element | null | undefined, side: Side, share?: number) {
    const [shade, panel] = (menu?.children ?? []) as HTMLElement[];
    if (!menu || !shade || !panel) {
        return;
    }
    menu.toggleAttribute('data-dragged', share !== undefined);
    shade.style.opacity = share === undefined ? '' : String(share);
    panel.style.translate = share === undefined ? '' : `${(share - 1) * 100 * openDirection[side]}%`;
}

/**
 * Opens a menu by a swipe from the edge, and closes it by a swipe anywhere. Returns the event handlers for this as
 * `drag`, and the side of the menu that is being dragged.
 */
export function useMenuDrag(
    element: RefObject<HTMLElement | null>,
    {menus, screens}: Layer,
    openMenu?: Side,
    dockedMenu?: Side,
) {
    const side = useRef<Side>('left');
    const [dragged, setDragged] = useState<Side>();
    const menu = () => element.current?.querySelector(`:scope > [data-side=${side.current}]`);
    const width = () => menu()?.lastElementChild?.clientWidth ?? 1;
    const drag = useDrag({
        axis: 'x',
        canBegin: ({clientX, pointerType}, direction) => {
            side.current = openMenu ?? (direction === openDirection.left ? 'left' : 'right');
            const edgeDistance = side.current === 'left' ? clientX : innerWidth - clientX;
            return (
                menus?.[side.current] !== undefined &&
                side.current !== dockedMenu &&
                screens.at(-1)?.options.sideMenu?.[side.current]?.enabled !== false &&
                (openMenu ? direction !== openDirection[openMenu] : isEdgeSwipe(edgeDistance, pointerType))
            );
        },
        onMove: distance => {
            const share = (distance * openDirection[side.current]) / width() + (openMenu ? 1 : 0);
            setOpenShare(menu(), side.current, Math.min(1, Math.max(0, share)));
            setDragged(side.current);
        },
        onEnd: (distance, speed) => {
            setOpenShare(menu(), side.current);
            setDragged(undefined);
            const direction = openMenu ? -openDirection[side.current] : openDirection[side.current];
            if (isDragCompleted(distance * direction, speed * direction, width())) {
                Navigation.setMenu(side.current, !openMenu);
            }
        },
    });
    return {drag, dragged};
}
