import {memo, useEffect, useRef} from 'react';
import {isDragCompleted, useDrag} from '@/hooks/use_drag';
import {announce} from '../announcer';
import {Navigation} from '../service';
import type {OpenScreen} from '../types';
import {setDragOffset, useExitAnimation} from './animations';
import {Boundary} from './boundary';
import {useActiveFocus, useInert} from './focus';
import {ScreenContent} from './screen_content';
import {ScreenTopBar, useBarText} from './screen_top_bar';

interface Props {
    screen: OpenScreen;
    /** Whether this is the first screen of its layer, which a swipe can't close. */
    isFirst: boolean;
    canGoBack: boolean;
    isCovered: boolean;
    isActive: boolean;
    isLeaving: boolean;
    onGone: (key: number) => void;
}

/** The width of the area at the edge of the screen where a swipe can start. */
const EDGE_WIDTH_PX = 32;

/** Whether a drag that starts at this distance from the edge is a swipe. A mouse selects text there. */
export const isEdgeSwipe = (distance: number, pointerType: string): boolean =>
    distance < EDGE_WIDTH_PX && pointerType !== 'mouse';

/** How far a covered screen is moved to the side, as in the style sheet. */
const COVERED_SHIFT_PX = 96;

/** An open screen with its top bar. A swipe from the left edge closes it, unless `isFirst`. */
export const ScreenFrame = memo(function ScreenFrame(props: Props) {
    const {screen, isFirst, canGoBack, isCovered, isActive, isLeaving, onGone} = props;
    const {key, name, options} = screen;
    const title = useBarText()(options.topBar?.title);
    const frame = useRef<HTMLDivElement>(null);
    const inert = useInert(frame, !isActive);
    useActiveFocus(frame, isActive && !inert);
    useExitAnimation(frame, isLeaving, () => onGone(key));
    // Screen readers read out the name of a dialog when it gets the focus.
    useEffect(() => {
        if (!canGoBack && title) {
            announce(title);
        }
    }, [canGoBack, title]);

    /** Moves this screen and the covered one. Without a distance, they go back to their places. */
    const moveBy = (distance?: number) => {
        const width = frame.current?.clientWidth ?? 1;
        const offset = distance === undefined ? undefined : Math.max(0, distance);
        setDragOffset(frame.current, offset);
        setDragOffset(
            frame.current?.previousElementSibling,
            offset === undefined ? undefined : Math.round((offset / width - 1) * COVERED_SHIFT_PX),
        );
    };
    const drag = useDrag({
        axis: 'x',
        canBegin: ({clientX, pointerType}, direction) =>
            !isFirst &&
            isActive &&
            direction === 1 &&
            isEdgeSwipe(clientX - (frame.current?.offsetLeft ?? 0), pointerType),
        onMove: moveBy,
        onEnd: (distance, speed) => {
            moveBy();
            if (isActive && isDragCompleted(distance, speed, frame.current?.clientWidth ?? 0)) {
                Navigation.back();
            }
        },
    });

    return (
        <div
            ref={frame}
            className="nav-screen"
            data-screen={name}
            data-covered={isCovered || undefined}
            data-leaving={isLeaving || undefined}
            // `inert` changes later. The style sheet would block touches for longer than a double tap takes.
            data-inactive={!isActive || undefined}
            style={{background: options.background}}
            aria-hidden={isCovered || isLeaving || undefined}
            // Without a role, browsers would name the first screen after a part of its content.
            {...(canGoBack ? {role: 'dialog', 'aria-label': title} : {role: 'group'})}
            inert={inert}
            tabIndex={-1}
            {...drag}
        >
            <Boundary>
                <ScreenTopBar screen={screen} canGoBack={canGoBack} />
            </Boundary>
            <div className="nav-content">
                <ScreenContent screen={screen} rendersAtOnce={!canGoBack} />
            </div>
        </div>
    );
});
