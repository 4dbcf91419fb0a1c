import {type CSSProperties, type ReactElement, useRef} from 'react';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {useDrag} from '@/hooks/use_drag';
import {concatStyles} from '@/styles/class_names';
import styles from './pull_to_refresh.module.css';

interface Props {
    /** A single element, which scrolls. */
    children: ReactElement;
    enabled?: boolean;
    isInverted?: boolean;
    refreshing?: boolean;
    onRefresh?: () => void;
}

/** The maximum distance of the spinner from the edge during a pull. */
const MAX_PULL_PX = 96;
/** The spinner's distance from the edge during a refresh. A longer pull starts a refresh. */
const REFRESH_PULL_PX = 64;

/**
 * Lets the user refresh a list on a touch screen by pulling it beyond its end: up at the bottom like the message list,
 * or down at the top if `isInverted` is false. Without `onRefresh`, it renders only the list.
 */
export function PullToRefresh({children, enabled = true, isInverted = true, refreshing = false, onRefresh}: Props) {
    const frame = useRef<HTMLDivElement>(null);
    const direction = isInverted ? -1 : 1;

    // Reversed lists have the scroll position 0 at their newest end and negative positions above it.
    const isAtEnd = () => Math.abs(frame.current?.firstElementChild?.scrollTop ?? 0) < 1;
    const drag = useDrag({
        axis: 'y',
        scrolls: true,
        canBegin: ({pointerType}, way) =>
            enabled && !refreshing && pointerType !== 'mouse' && way === direction && isAtEnd(),
        onMove: distance => {
            const way = Math.min(MAX_PULL_PX, Math.max(0, distance * direction) / 2);
            frame.current?.setAttribute('data-pulled', '');
            frame.current?.style.setProperty('--pull', `${way * direction}px`);
        },
        onEnd: distance => {
            frame.current?.removeAttribute('data-pulled');
            frame.current?.style.removeProperty('--pull');
            if ((distance * direction) / 2 > REFRESH_PULL_PX) {
                onRefresh?.();
            }
        },
    });

    if (!onRefresh) {
        return children;
    }
    return (
        <div
            ref={frame}
            className={styles.frame}
            style={{'--rest': `${REFRESH_PULL_PX * direction}px`} as CSSProperties}
            {...drag}
        >
            {children}
            <div
                className={concatStyles(styles.indicator, isInverted ? styles.below : styles.above)}
                data-busy={refreshing || undefined}
            >
                <LoadingSpinner size="small" />
            </div>
        </div>
    );
}
