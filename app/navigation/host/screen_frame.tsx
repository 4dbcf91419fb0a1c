import {memo, useRef} from 'react';
import {isDragCompleted, useDrag} from '@/hooks/use_drag';
import {Navigation} from '../service';
import type {OpenScreen} from '../types';
import {setDragOffset, useExitAnimation} from './animations';
import {Boundary} from './boundary';
import {useActiveFocus, useInert} from './focus';
import {ScreenContent} from './screen_content';
import {ScreenTopBar, useBarText} from './screen_top_bar';

interface Props {
    screen: OpenScreen;
    /** The first screen of a layer has no animation of its own. */
    isFirst: boolean;
    canGoBack: boolean;
    covered: boolean;
    isActive: boolean;
    leaving: boolean;
    onGone: (key: number) => void;
}

/** The width of the area at the edge of the screen where a swipe can start. */
export const EDGE_WIDTH = 32;

/** How far a covered screen moves to the side, as a share of its width. */
const COVERED_SHIFT = 0.25;

/** An open screen with its top bar. A swipe from the left edge closes it. */
export const ScreenFrame = memo(function ScreenFrame(props: Props) {
    const {screen, isFirst, canGoBack, covered, isActive, leaving, onGone} = props;
    const {key, name, options} = screen;
    const title = useBarText()(options.topBar?.title);
    const frame = useRef<HTMLDivElement>(null);
    // Covered and closing screens can't be reached anyway.
    const inert = useInert(!isActive && !covered && !leaving);
    useActiveFocus(frame, isActive && !inert);
    useExitAnimation(frame, leaving, () => onGone(key));

    const follow = (distance?: number) => {
        const width = frame.current?.clientWidth ?? 1;
        const way = distance === undefined ? undefined : Math.max(0, distance);
        setDragOffset(frame.current, way);
        setDragOffset(
            frame.current?.previousElementSibling,
            way === undefined ? undefined : (way - width) * COVERED_SHIFT,
        );
    };
    const drag = useDrag({
        axis: 'x',
        canBegin: (start, direction) =>
            !isFirst &&
            isActive &&
            options.popGesture !== false &&
            direction === 1 &&
            start.clientX - (frame.current?.offsetLeft ?? 0) < EDGE_WIDTH,
        onMove: follow,
        onEnd: (distance, speed) => {
            follow();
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
            data-covered={covered || undefined}
            data-leaving={leaving || undefined}
            style={{background: options.background}}
            aria-hidden={covered || leaving || undefined}
            {...(canGoBack && {role: 'dialog', 'aria-label': title})}
            inert={inert}
            tabIndex={-1}
            {...drag}
        >
            <Boundary>
                <ScreenTopBar screen={screen} canGoBack={canGoBack} />
            </Boundary>
            <div className="nav-content">
                <ScreenContent screen={screen} atOnce={!canGoBack} />
            </div>
        </div>
    );
});
