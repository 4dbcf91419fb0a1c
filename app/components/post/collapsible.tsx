import {type ReactNode, useEffect, useRef, useState} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {useRowState} from '@/hooks/use_row_state';
import {useShowMoreAnimatedStyle} from '@/hooks/use_show_more_animated_style';
import {useText} from '@/i18n/use_text';
import {useSelector} from '@/store/react';
import {getDimensions} from '@/store/selectors/device';
import {concatStyles} from '@/styles/class_names';
import styles from './collapsible.module.css';

interface Props {
    id: string;
    /** From 0 to 1. `EXTRA_HEIGHT_PX` is added to the height. */
    share: number;
    children: ReactNode;
}

const EXTRA_HEIGHT_PX = 54;
/** A little longer than the content's animation. */
const EXPANSION_MS = 400;

/**
 * Keeps the top of content in place while it changes its height, until the user touches or scrolls the list. The
 * browser's scroll anchoring doesn't do so if that top is out of view, or if the list is at its newest end.
 */
function keepTopInPlace(content: HTMLElement): void {
    const list = content.closest('[data-scroller]');
    if (!list) {
        return;
    }
    const getTop = () => content.getBoundingClientRect().top;
    const top = getTop();
    const start = performance.now();
    const end = new AbortController();
    const {signal} = end;
    const step = () => {
        if (signal.aborted) {
            return;
        }
        // Without scroll anchoring, the list's own code (`anchorScrolling`) moves it first. Otherwise, both would.
        list.dispatchEvent(new Event('scroll'));
        const distance = getTop() - top;
        if (Math.abs(distance) >= 1) {
            list.scrollTop += distance;
        }
        // On a slow device, the animation starts late.
        if (performance.now() - start < EXPANSION_MS || content.parentElement?.getAnimations().length) {
            requestAnimationFrame(step);
        } else {
            end.abort();
        }
    };
    for (const type of ['pointerdown', 'wheel', 'keydown']) {
        list.addEventListener(type, () => end.abort(), {passive: true, signal});
    }
    step();
}

function ShowMoreButton({showMore, onPress}: {showMore: boolean; onPress: () => void}) {
    const text = useText();
    return (
        <button
            type="button"
            className={styles.more}
            aria-expanded={!showMore}
            aria-label={text(showMore ? 'mobile.post.show_more' : 'mobile.post.show_less')}
            onClick={onPress}
        >
            <OrvicIcon name={showMore ? 'chevron-down' : 'chevron-up'} />
        </button>
    );
}

/**
 * Collapses content that is higher than a `share` of the window, with a button to expand it. Content with the same `id`
 * stays expanded while its row is scrolled out of view.
 */
export function Collapsible({id, share, children}: Props) {
    const content = useRef<HTMLDivElement>(null);
    const [height, setHeight] = useState(0);
    const [isExpanded, setExpanded] = useRowState(`open ${id}`, false);
    const {deviceHeight} = useSelector(getDimensions);
    const collapsedHeight = Math.round(deviceHeight * share + EXTRA_HEIGHT_PX);
    const style = useShowMoreAnimatedStyle(height, collapsedHeight, isExpanded);

    useEffect(() => {
        if (!content.current) {
            return undefined;
        }
        const observer = new ResizeObserver(([entry]) => setHeight(entry?.contentRect.height ?? 0));
        observer.observe(content.current);
        return () => observer.disconnect();
    }, []);

    const toggle = () => {
        if (!isExpanded && content.current) {
            keepTopInPlace(content.current);
        }
        setExpanded(!isExpanded);
    };

    const isLong = height > collapsedHeight;
    return (
        <div>
            <div className={concatStyles(styles.box, isLong && !isExpanded && styles.faded)} style={style}>
                <div ref={content}>{children}</div>
            </div>
            {isLong && <ShowMoreButton showMore={!isExpanded} onPress={toggle} />}
        </div>
    );
}
