import {type CSSProperties, type ReactElement, useRef} from 'react';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {useDrag} from '@/hooks/use_drag';
import {concatStyles} from '@/styles/class_names';
import styles from './pull_to_refresh.module.css';

interface Props {
    /** The list: one element, which scrolls. */
    children: ReactElement;
    enabled?: boolean;
    /** The newest end is the lower one, and the list is pulled up there. */
    isInverted?: boolean;
    refreshing?: boolean;
    onRefresh?: () => void;
}

/** How far the sign follows the finger, and where it stays while the list is being refreshed. */
const FARTHEST = 96;
const REST = 64;

export function PullToRefresh({children, enabled = true, isInverted = true, refreshing = false, onRefresh}: Props) {
    const frame = useRef<HTMLDivElement>(null);
    const direction = isInverted ? -1 : 1;

    // Lists that stand upside down count from their newest end as well.
    const isAtEnd = () => Math.abs(frame.current?.firstElementChild?.scrollTop ?? 0) < 1;
    const drag = useDrag({
        axis: 'y',
        canBegin: ({pointerType}, way) =>
            enabled && !refreshing && pointerType !== 'mouse' && way === direction && isAtEnd(),
        onMove: distance => {
            const way = Math.min(FARTHEST, Math.max(0, distance * direction) / 2);
            frame.current?.setAttribute('data-pulled', '');
            frame.current?.style.setProperty('--pull', `${way * direction}px`);
        },
        onEnd: distance => {
            frame.current?.removeAttribute('data-pulled');
            frame.current?.style.removeProperty('--pull');
            if ((distance * direction) / 2 > REST) {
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
            className={concatStyles(styles.frame, enabled && (isInverted ? styles.pulledUp : styles.pulledDown))}
            style={{'--rest': `${REST * direction}px`} as CSSProperties}
            {...drag}
        >
            {children}
            <div
                className={concatStyles(styles.sign, isInverted ? styles.below : styles.above)}
                data-busy={refreshing || undefined}
            >
                <LoadingSpinner size="small" />
            </div>
        </div>
    );
}
