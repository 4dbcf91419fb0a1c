import {hapticFeedback} from '@platform/haptics';
import {type ReactNode, type Ref, useEffectEvent, useImperativeHandle, useLayoutEffect, useRef, useState} from 'react';
import {useText} from '@/i18n/use_text';
import {useAppearance} from '@/navigation/screen_context';
import {useStore} from '@/store/react';
import {getDimensions} from '@/store/selectors/device';
import styles from './slide_up_panel.module.css';
import {getInitialPosition, getSnapPoints} from './snap_points';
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
    /** It stands as high as its content, which is a menu: a long one ends in half a row. */
    fitsContent?: boolean;
    /** Whether a drag may end where the sheet stood at first. */
    allowStayMiddle?: boolean;
    onRequestClose?: (callback?: () => void) => void;
    ref?: Ref<SlideUpPanelHandle>;
    testID?: string;
}

/** A sheet that rises from the lower edge over a darkened screen and follows the finger. */
export function SlideUpPanel({
    children,
    containerHeight,
    marginFromTop = 44,
    initialPosition = 0.5,
    header,
    headerHeight = 0,
    fitsContent = false,
    allowStayMiddle = !fitsContent,
    onRequestClose,
    ref,
    testID,
}: SlideUpPanelProps) {
    const text = useText();
    const store = useStore();
    const height = containerHeight ?? getDimensions(store.getState()).deviceHeight;
    const [points, setPoints] = useState(() =>
        getSnapPoints({containerHeight: height, headerHeight, marginFromTop, initialPosition}),
    );
    const [isMeasured, setMeasured] = useState(!fitsContent);
    const afterwards = useRef<() => void>(undefined);
    const requestClose = async (callback?: () => void) => {
        // A press beside it may just have closed it.
        afterwards.current ??= callback;
        if (!sheet.isClosed()) {
            await sheet.close();
            onRequestClose?.(() => afterwards.current?.());
        }
    };
    const sheet = useSheet(points, allowStayMiddle, requestClose);
    useImperativeHandle(ref, () => ({closeWithAnimation: requestClose}));

    const begin = useEffectEvent(() => {
        if (isMeasured) {
            hapticFeedback();
            sheet.open();
            return;
        }
        const {offsetHeight: own = 0} = sheet.refs.sheet.current ?? {};
        const rows = Array.from(sheet.refs.sheet.current?.querySelectorAll<HTMLElement>('.row') ?? []);
        const middles = rows.map(row => row.offsetTop + row.offsetHeight / 2);
        setPoints(
            getSnapPoints({
                containerHeight: height,
                headerHeight: 0,
                marginFromTop: Math.max(marginFromTop, height - own),
                initialPosition: getInitialPosition(own, middles, height),
            }),
        );
        setMeasured(true);
    });
    // biome-ignore lint/correctness/useExhaustiveDependencies: it opens once its height is known
    useLayoutEffect(() => begin(), [isMeasured]);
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
            <div
                ref={sheet.refs.sheet}
                className={styles.sheet}
                style={{height: isMeasured ? points.closed - points.top : undefined}}
            >
                {header}
                <div ref={sheet.refs.content} className={`sheet on-raised ${styles.content}`} data-testid={testID}>
                    <div>{children}</div>
                </div>
            </div>
        </div>
    );
}
