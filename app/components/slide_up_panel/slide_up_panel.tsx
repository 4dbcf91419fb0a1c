import {hapticFeedback} from '@platform/haptics';
import {letTypeAhead} from '@platform/typed_ahead';
import {type ReactNode, type Ref, useImperativeHandle, useLayoutEffect, useRef, useState} from 'react';
import {useText} from '@/i18n/use_text';
import {useAppearance} from '@/navigation/screen_context';
import {useSelector} from '@/store/react';
import {getDimensions} from '@/store/selectors/device';
import styles from './slide_up_panel.module.css';
import {getInitialPosition, getSnapPoints} from './snap_points';
import {useSheet} from './use_sheet';

export interface SlideUpPanelHandle {
    /** Closes the sheet, and then passes the callback to `onRequestClose`. */
    closeWithAnimation: (callback?: () => void) => void;
}

export interface SlideUpPanelProps {
    children: ReactNode;
    /** The height of the area in which the sheet moves. By default, that of the device. */
    containerHeight?: number;
    /** The distance from the top of the screen when the sheet is fully open. */
    marginFromTop?: number;
    /** The initial visible height: a share of the container up to 1, or else pixels. */
    initialPosition?: number;
    header?: ReactNode;
    headerHeight?: number;
    /**
     * Fits the height to the content, which must consist of rows, and ignores `initialPosition` and `headerHeight`. A
     * long menu ends with half a row, which shows that the menu scrolls.
     */
    fitsContent?: boolean;
    /** Whether a drag may end at the initial position. By default, unless `fitsContent` is true. */
    allowStayMiddle?: boolean;
    /** Called after the sheet has moved out of view. It has to remove the sheet, and then call the callback. */
    onRequestClose?: (callback?: () => void) => void;
    ref?: Ref<SlideUpPanelHandle>;
    testID?: string;
}

/** A bottom sheet that opens when it is mounted. The user can drag it, and close it by a drag or a tap beside it. */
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
    const height = useSelector(state => containerHeight ?? getDimensions(state).deviceHeight);
    const [content, setContent] = useState<{height: number; rowCenters: number[]}>();
    const isMeasured = !fitsContent || content !== undefined;
    const points = content
        ? getSnapPoints({
              containerHeight: height,
              headerHeight: 0,
              marginFromTop: Math.max(marginFromTop, height - content.height),
              initialPosition: getInitialPosition(content.height, content.rowCenters, height),
          })
        : getSnapPoints({containerHeight: height, headerHeight, marginFromTop, initialPosition});
    const onClosed = useRef<() => void>(undefined);
    const requestClose = async (callback?: () => void) => {
        // A tap on the backdrop may have started to close the sheet already.
        onClosed.current ??= callback;
        if (!sheet.isClosed()) {
            const closing = sheet.close();
            letTypeAhead(closing);
            await closing;
            onRequestClose?.(() => onClosed.current?.());
        }
    };
    const sheet = useSheet(points, allowStayMiddle, requestClose);
    useImperativeHandle(ref, () => ({closeWithAnimation: requestClose}));

    const {content: contentRef} = sheet.refs;
    useLayoutEffect(() => {
        const {current} = contentRef;
        if (!fitsContent || !current?.firstElementChild) {
            return undefined;
        }
        // Apps may add their entries late.
        const observer = new ResizeObserver(() => {
            const rows = Array.from(current.querySelectorAll<HTMLElement>('.row'));
            setContent({
                height: current.offsetTop + current.scrollHeight,
                rowCenters: rows.map(row => row.offsetTop + row.offsetHeight / 2),
            });
        });
        observer.observe(current.firstElementChild);
        return () => observer.disconnect();
    }, [fitsContent, contentRef]);
    // biome-ignore lint/correctness/useExhaustiveDependencies: the sheet opens when its height is known
    useLayoutEffect(() => {
        if (isMeasured) {
            hapticFeedback();
            sheet.open();
        }
    }, [isMeasured]);
    useAppearance({
        // Another screen may have covered the sheet.
        onAppear: () => isMeasured && sheet.isClosed() && sheet.open(),
        onDisappear: () => !sheet.isClosed() && sheet.close(),
    });

    return (
        <div className={styles.panel} data-slides {...sheet.handlers}>
            <button
                ref={sheet.refs.backdrop}
                type="button"
                className={`backdrop ${styles.backdrop}`}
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
