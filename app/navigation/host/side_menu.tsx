import {type RefObject, useRef, useState} from 'react';
import {type Direction, goesThrough, useDrag} from '@/hooks/use_drag';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {Navigation} from '../service';
import type {Layer, OpenScreen, Side} from '../types';
import {useAttention, useInert} from './attention';
import {ScreenContent} from './screen_content';
import {EDGE} from './screen_frame';
import {SeenStore} from './seen_store';

interface Props {
    side: Side;
    menu: OpenScreen;
    open: boolean;
    /** Under a finger, a menu that is not open is in sight all the same. */
    pulled: boolean;
    attended: boolean;
}

const names: Record<Side, MessageId> = {left: 'mobile.channel_list.channels', right: 'mobile.routes.settings'};

export function SideMenu({side, menu, open, pulled, attended}: Props) {
    const text = useText();
    const panel = useRef<HTMLDivElement>(null);
    const inert = useInert(!attended);
    useAttention(panel, attended && !inert);
    return (
        <div className="nav-menu" data-side={side} data-open={open || undefined} aria-hidden={inert} inert={inert}>
            <button
                type="button"
                className="nav-menu-shade"
                aria-label={text('mobile.navigation.close_menu')}
                tabIndex={-1}
                onClick={() => Navigation.setMenu(side, false)}
            />
            <div ref={panel} className="nav-menu-panel" role="dialog" aria-label={text(names[side])} tabIndex={-1}>
                <SeenStore inSight={open || pulled}>
                    <ScreenContent screen={menu} />
                </SeenStore>
            </div>
        </div>
    );
}

/** The way a finger moves to open the menu. */
const opening: Record<Side, Direction> = {left: 1, right: -1};

/** Shows a menu as far open as a finger has pulled it; without a share, as its style sheet wants it. */
function pull(menu: Element | null | undefined, side: Side, share?: number) {
    const [shade, panel] = (menu?.children ?? []) as HTMLElement[];
    if (!menu || !shade || !panel) {
        return;
    }
    menu.toggleAttribute('data-dragged', share !== undefined);
    shade.style.opacity = share === undefined ? '' : String(share);
    panel.style.translate = share === undefined ? '' : `${(share - 1) * 100 * opening[side]}%`;
}

/** A drag from the edge of the root's screens opens a menu, a drag anywhere closes it. */
export function useMenuDrag(element: RefObject<HTMLElement | null>, {menus, screens}: Layer, openMenu?: Side) {
    const side = useRef<Side>('left');
    const [pulled, setPulled] = useState<Side>();
    const menu = () => element.current?.querySelector(`:scope > [data-side=${side.current}]`);
    const width = () => menu()?.lastElementChild?.clientWidth ?? 1;
    const drag = useDrag({
        axis: 'x',
        begins: (start, direction) => {
            side.current = openMenu ?? (direction === opening.left ? 'left' : 'right');
            const reach = side.current === 'left' ? start.clientX : innerWidth - start.clientX;
            return (
                menus?.[side.current] !== undefined &&
                screens.at(-1)?.options.sideMenu?.[side.current]?.enabled !== false &&
                (openMenu ? direction !== opening[openMenu] : reach < EDGE)
            );
        },
        onMove: distance => {
            const share = (distance * opening[side.current]) / width() + (openMenu ? 1 : 0);
            pull(menu(), side.current, Math.min(1, Math.max(0, share)));
            setPulled(side.current);
        },
        onEnd: (distance, speed) => {
            pull(menu(), side.current);
            setPulled(undefined);
            const way = openMenu ? -opening[side.current] : opening[side.current];
            if (goesThrough(distance * way, speed * way, width())) {
                Navigation.setMenu(side.current, !openMenu);
            }
        },
    });
    return {drag, pulled};
}
