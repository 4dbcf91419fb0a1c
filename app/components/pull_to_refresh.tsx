/*
 * Wraps a scrolling list so that a touch drag can pull a spinner into view and call `onRefresh`.
 * The drag callbacks write the distance straight to the frame, as `--pull` and `data-pulled`, so
 * following the finger needs no rendering; the styles of the sign react to both. After the
 * release, `refreshing` from the parent holds the sign at its resting place and blocks further
 * pulls.
 */
import {type ReactElement, useRef} from 'react';
import {useDrag} from '@/hooks/use_drag';
import {useTheme} from '@/hooks/use_theme';
import {concatStyles, makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {LoadingSpinner} from './loading_spinner';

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
/**
 * Also the threshold: the sign must be pulled beyond this for a refresh.
 */
const REST = 64;

/**
 * The sign waits 48 px outside the frame, whose hidden overflow clips it, so at `REST` it stands
 * 16 px inside. The touch rules are on the list's children because a container query can't style
 * the container itself.
 */
const getStyles = makeStyleSheetFromTheme(theme => ({
    frame: {
        position: 'relative',
        display: 'flex',
        flex: 1,
        flexDirection: 'column',
        minHeight: 0,
        overflow: 'hidden',
        '& > :first-child': {containerType: 'scroll-state', overscrollBehaviorY: 'contain'},
    },
    // At the end where it is pulled, the browser leaves the list alone when a finger pulls it on.
    pulledDown: {
        '& > :first-child > *': {
            '@container not scroll-state(scrollable: top)': {touchAction: 'pan-x pan-down pinch-zoom'},
        },
    },
    pulledUp: {
        '& > :first-child > *': {
            '@container not scroll-state(scrollable: bottom)': {touchAction: 'pan-x pan-up pinch-zoom'},
        },
    },
    sign: {
        position: 'absolute',
        left: 'calc(50% - 20px)',
        width: 40,
        height: 40,
        borderRadius: '50%',
        background: theme.centerChannelBg,
        boxShadow: '0 2px 8px rgba(0,0,0,0.24), 0 0 0 1px rgba(128,128,128,0.2)',
        color: theme.buttonBg,
        pointerEvents: 'none',
        translate: '0 var(--pull, 0px)',
        visibility: 'hidden',
        transition: 'translate 200ms, visibility 200ms',
        '[data-pulled] > &': {visibility: 'visible', transition: 'none'},
        '&[data-busy]': {visibility: 'visible'},
    },
    above: {top: -48, '&[data-busy]': {'--pull': `${REST}px`}},
    below: {bottom: -48, '&[data-busy]': {'--pull': `-${REST}px`}},
}));

export function PullToRefresh({children, enabled = true, isInverted = true, refreshing = false, onRefresh}: Props) {
    const styles = getStyles(useTheme());
    const frame = useRef<HTMLDivElement>(null);
    const direction = isInverted ? -1 : 1;

    const isAtEnd = () => {
        const {scrollTop = 0, clientHeight = 0, scrollHeight = 0} = frame.current?.firstElementChild ?? {};
        return isInverted ? scrollTop + clientHeight > scrollHeight - 1 : scrollTop < 1;
    };
    const drag = useDrag({
        axis: 'y',
        begins: ({pointerType}, way) =>
            enabled && !refreshing && pointerType !== 'mouse' && way === direction && isAtEnd(),
        onMove: distance => {
            // Half the finger's distance, from 0 to `FARTHEST`: 100 px give 50, and 192 px or more
            // give 96.
            const way = Math.min(FARTHEST, Math.max(0, distance * direction) / 2);
            frame.current?.setAttribute('data-pulled', '');
            frame.current?.style.setProperty('--pull', `${way * direction}px`);
        },
        onEnd: distance => {
            // Without these, the sign's transition takes it back, or to `REST` once `refreshing`
            // is set.
            frame.current?.removeAttribute('data-pulled');
            frame.current?.style.removeProperty('--pull');
            // True beyond 128 px of finger movement in the pull direction.
            if ((distance * direction) / 2 > REST) {
                onRefresh?.();
            }
        },
    });

    // Stands after the hooks, which must run in every render. If `onRefresh` comes or goes later,
    // the list changes its parent and React mounts it anew.
    if (!onRefresh) {
        return children;
    }
    return (
        <div
            ref={frame}
            className={concatStyles(styles.frame, enabled && (isInverted ? styles.pulledUp : styles.pulledDown))}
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
