import {type CSSProperties, createElement, type ReactNode, useEffect} from 'react';
import {AppEventEmitter} from '@/model/events';
import {concatStyles} from '@/styles/class_names';
import styles from './indicator_bar.module.css';

interface Props {
    isVisible: boolean;
    onPress?: () => void;
    className?: string;
    style?: CSSProperties;
    testID?: string;
    children: ReactNode;
}

let visibleBars = 0;

function changeVisibleBars(change: 1 | -1): void {
    visibleBars += change;
    AppEventEmitter.emit('INDICATOR_BAR_VISIBLE', visibleBars > 0);
}

/**
 * A bar that slides out from under the channel's header. The message list gets shorter at its top, so no message moves.
 * The event `INDICATOR_BAR_VISIBLE` tells whether any of these bars is visible.
 */
export function IndicatorBar({isVisible, onPress, className, style, testID, children}: Props) {
    useEffect(() => {
        if (!isVisible) {
            return undefined;
        }
        changeVisibleBars(1);
        return () => changeVisibleBars(-1);
    }, [isVisible]);
    const props = {
        className: concatStyles('banner', styles.bar, !isVisible && styles.hidden, className),
        style,
        inert: !isVisible,
        'data-testid': testID,
    };
    return onPress
        ? createElement('button', {...props, type: 'button', onClick: onPress}, children)
        : createElement('div', props, children);
}
