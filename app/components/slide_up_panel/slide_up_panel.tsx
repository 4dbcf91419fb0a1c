import {hapticFeedback} from '@platform/haptics';
import {type ReactNode, type Ref, useEffectEvent, useImperativeHandle, useLayoutEffect, useState} from 'react';
import {useStore} from 'react-redux';
import {useTheme} from '@/hooks/use_theme';
import {useText} from '@/i18n/use_text';
import {useAppearance} from '@/navigation/screen_context';
import {getDimensions} from '@/store/selectors/device';
import type {GlobalState} from '@/store/state';
import {makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {getSnapPoints} from './snap_points';
import {useSheet} from './use_sheet';

export interface SlideUpPanelHandle {
    /** `onRequestClose` gets the callback once the sheet has closed. */
    closeWithAnimation: (callback?: () => void) => void;
}

export interface SlideUpPanelProps {
    children: ReactNode;
    /** Of the area that the sheet moves in; the device's when left out. */
    containerHeight?: number;
    /** How near the sheet comes to the upper edge. */
    marginFromTop?: number;
    /** Up to 1 it is the share of the height that shows at first, above that the visible height in pixels. */
    initialPosition?: number;
    header?: ReactNode;
    headerHeight?: number;
    /** Whether a drag may end where the sheet stood at first. */
    allowStayMiddle?: boolean;
    onRequestClose?: (callback?: () => void) => void;
    ref?: Ref<SlideUpPanelHandle>;
}

const getStyles = makeStyleSheetFromTheme(theme => ({
    panel: {position: 'absolute', inset: 0, overflow: 'clip', touchAction: 'none'},
    backdrop: {position: 'absolute', inset: 0, width: '100%', background: '#000', cursor: 'default'},
    sheet: {
        position: 'absolute',
        inset: '0 0 auto',
        display: 'flex',
        flexDirection: 'column',
        maxWidth: 450,
        margin: '0 auto',
        willChange: 'translate',
    },
    content: {
        flex: 1,
        minHeight: 0,
        containerType: 'scroll-state',
        overflow: 'hidden',
        overscrollBehavior: 'contain',
        background: theme.centerChannelBg,
        color: theme.centerChannelColor,
        '&:first-child': {borderRadius: '2px 2px 0 0'},
        '[data-at-top] > &': {overflowY: 'auto'},
        // At its start, a pull down takes the sheet along.
        '& > *': {'@container not scroll-state(scrollable: top)': {touchAction: 'pan-down'}},
    },
}));

/** A sheet that rises from the lower edge over a darkened screen and follows the finger. */
export function SlideUpPanel({
    children,
    containerHeight,
    marginFromTop = 44,
    initialPosition = 0.5,
    header,
    headerHeight = 0,
    allowStayMiddle = true,
    onRequestClose,
    ref,
}: SlideUpPanelProps) {
    const text = useText();
    const styles = getStyles(useTheme());
    const store = useStore<GlobalState>();
    const [points] = useState(() => {
        const height = containerHeight ?? getDimensions(store.getState()).deviceHeight;
        return getSnapPoints({containerHeight: height, headerHeight, marginFromTop, initialPosition});
    });
    const requestClose = async (callback?: () => void) => {
        if (!sheet.isClosed()) {
            await sheet.close();
            onRequestClose?.(callback);
        }
    };
    const sheet = useSheet(points, allowStayMiddle, requestClose);
    useImperativeHandle(ref, () => ({closeWithAnimation: requestClose}));

    const open = useEffectEvent(sheet.open);
    useLayoutEffect(() => {
        hapticFeedback();
        open();
    }, []);
    useAppearance({onDisappear: () => !sheet.isClosed() && sheet.close()});

    return (
        <div className={styles.panel} data-slides {...sheet.handlers}>
            <button
                ref={sheet.refs.backdrop}
                type="button"
                className={styles.backdrop}
                tabIndex={-1}
                aria-label={text('mobile.share_extension.error_close')}
                data-testid="slide_up_panel"
                onClick={() => requestClose()}
            />
            <div ref={sheet.refs.sheet} className={styles.sheet} style={{height: points.closed - points.top}}>
                {header}
                <div ref={sheet.refs.content} className={styles.content}>
                    <div>{children}</div>
                </div>
            </div>
        </div>
    );
}
