/*
 * Measures its content and cuts it off at a height that depends on the window. An observer stores
 * the full height in state, which decides whether there is a button and, with the expanded state,
 * how the box is styled. The button flips that state, which is kept under the id outside the
 * component.
 */
import {type ReactNode, useEffect, useRef, useState} from 'react';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {keepTopInPlace} from '@/components/post_list/scroll_anchoring';
import {useScreenState} from '@/hooks/use_screen_state';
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

/**
 * The label names what a press will do, while aria-expanded tells the present state, hence the
 * negation.
 */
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
    // This refers to the inner element, not to the box that is cut off, so the full height is
    // still measured while the content is collapsed.
    const content = useRef<HTMLDivElement>(null);
    // Until the first measurement the height is 0, so the content doesn't count as long and has no
    // button.
    const [height, setHeight] = useState(0);
    const [isExpanded, setExpanded] = useScreenState(`open ${id}`, false);
    const {deviceHeight} = useSelector(getDimensions);
    // For a window height of 800 and a share of 0.5, this is 400 + 54 = 454.
    const collapsedHeight = Math.round(deviceHeight * share + EXTRA_HEIGHT_PX);
    const style = useShowMoreAnimatedStyle(height, collapsedHeight, isExpanded);

    useEffect(() => {
        if (!content.current) {
            return undefined;
        }
        // The observer also reports later changes, such as an image that loads, so the button can
        // appear or vanish after the first render.
        const observer = new ResizeObserver(([entry]) => setHeight(entry?.contentRect.height ?? 0));
        observer.observe(content.current);
        return () => observer.disconnect();
    }, []);

    const toggle = () => {
        // This must run before the state changes, while the content still has its collapsed
        // layout. It is needed only for expanding.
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
