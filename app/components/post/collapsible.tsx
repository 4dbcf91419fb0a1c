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
    /** Tells it apart from the others on the screen. */
    id: string;
    /** How much of the window's height it takes at most while it is folded, beside a few lines. */
    share: number;
    children: ReactNode;
}

const MARGIN = 54;

/** Unfolds a long text, or folds it again. */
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

/** Folds what is very long, until it is wanted whole. */
export function Collapsible({id, share, children}: Props) {
    const content = useRef<HTMLDivElement>(null);
    const [height, setHeight] = useState(0);
    const [isOpen, setOpen] = useRowState(`open ${id}`, false);
    const {deviceHeight} = useSelector(getDimensions);
    const folded = Math.round(deviceHeight * share + MARGIN);
    const style = useShowMoreAnimatedStyle(height, folded, isOpen);

    useEffect(() => {
        if (!content.current) {
            return undefined;
        }
        const observer = new ResizeObserver(([entry]) => setHeight(entry?.contentRect.height ?? 0));
        observer.observe(content.current);
        return () => observer.disconnect();
    }, []);

    const isLong = height > folded;
    return (
        <div>
            <div className={concatStyles(styles.box, isLong && !isOpen && styles.fading)} style={style}>
                <div ref={content}>{children}</div>
            </div>
            {isLong && <ShowMoreButton showMore={!isOpen} onPress={() => setOpen(!isOpen)} />}
        </div>
    );
}
