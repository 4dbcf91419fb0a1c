import {memo, useRef} from 'react';
import {goesThrough, useDrag} from '@/hooks/use_drag';
import {Navigation} from '../service';
import type {OpenScreen} from '../types';
import {useAttention, useInert} from './attention';
import {Boundary} from './boundary';
import {place} from './motion';
import {useWayOut} from './presence';
import {ScreenContent} from './screen_content';
import {TopBar, useBarText} from './top_bar';

interface Props {
    screen: OpenScreen;
    /** The first screen of a stack comes and goes with its layer. */
    isFirst: boolean;
    canGoBack: boolean;
    covered: boolean;
    attended: boolean;
    leaving: boolean;
    onGone: (key: number) => void;
}

/** From how far off the edge a finger can pull. */
export const EDGE = 32;

/** How far a covered screen moves aside, as a share of its width. */
const ASIDE = 0.25;

/** One open screen: its top bar, its content, and the drag from the edge that takes it back. */
export const ScreenFrame = memo(function ScreenFrame(props: Props) {
    const {screen, isFirst, canGoBack, covered, attended, leaving, onGone} = props;
    const {key, name, options} = screen;
    const frame = useRef<HTMLElement>(null);
    // One that is covered or leaves is out of reach as it is.
    const inert = useInert(!attended && !covered && !leaving);
    useAttention(frame, attended && !inert);
    useWayOut(frame, leaving, () => onGone(key));

    const follow = (distance?: number) => {
        const width = frame.current?.clientWidth ?? 1;
        const way = distance === undefined ? undefined : Math.max(0, distance);
        place(frame.current, way);
        place(frame.current?.previousElementSibling, way === undefined ? undefined : (way - width) * ASIDE);
    };
    const drag = useDrag({
        axis: 'x',
        begins: (start, direction) =>
            !isFirst && attended && options.popGesture !== false && direction === 1 && start.clientX < EDGE,
        onMove: follow,
        onEnd: (distance, speed) => {
            follow();
            if (attended && goesThrough(distance, speed, frame.current?.clientWidth ?? 0)) {
                Navigation.back();
            }
        },
    });

    return (
        <section
            ref={frame}
            className="nav-screen"
            data-screen={name}
            data-covered={covered || undefined}
            data-leaving={leaving || undefined}
            style={{background: options.background}}
            role={isFirst && canGoBack ? 'dialog' : undefined}
            aria-label={useBarText()(options.topBar?.title)}
            inert={inert}
            tabIndex={-1}
            {...drag}
        >
            <Boundary>
                <TopBar screen={screen} canGoBack={canGoBack} />
            </Boundary>
            <div className="nav-content">
                <ScreenContent screen={screen} atOnce={!canGoBack} />
            </div>
        </section>
    );
});
