/*
 * Keeps the index of the current file and whether the bars are visible, and passes both to the row
 * of pages and to the bars. The page keys and the bars turn pages with the `turnToPage` that the
 * gesture hook returns, and the state follows in `onPageChange`. Row, backdrop and picture are
 * reached through refs or an element id, so their styles can change during a drag without a
 * render.
 */
import {useEffectEvent, useLayoutEffect, useRef, useState} from 'react';
import {ThemedStatusBar} from '@/components/frame/themed_status_bar';
import {useCloseWithPost} from '@/hooks/use_close_with_post';
import {useDidUpdate} from '@/hooks/use_did_update';
import {getGalleryKind} from '@/model/files/gallery';
import {dismissModal, mergeNavigationOptions} from '@/navigation/helpers';
import {useAppearance, useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useSelector} from '@/store/react';
import {getDimensions} from '@/store/selectors/device';
import styles from './gallery.module.css';
import {GalleryBars} from './gallery_bars';
import {GalleryPages} from './gallery_pages';
import {animateClosing, animateOpening} from './open_close_animation';
import {useGalleryGestures} from './use_gallery_gestures';
import {usePageKeys} from './use_page_keys';
import {usePreparation} from './use_preparation';

/**
 * Shows files one per page, full screen or beside the channel sidebar. `useGalleryGestures` turns the pages and zooms
 * the pictures, by the rules in `gesture_rules.ts`.
 */
export function Gallery({index, files}: ScreenProps['Gallery']) {
    const componentId = useComponentId();
    const [page, setPage] = useState(index);
    const [areBarsShown, setBarsShown] = useState(true);
    const {progress, prepare} = usePreparation();
    const surface = useRef<HTMLDivElement>(null);
    const backdrop = useRef<HTMLDivElement>(null);
    const row = useRef<HTMLDivElement>(null);

    // An index outside the list gives an empty object, so that the reads below yield undefined
    // instead of throwing.
    const file = files[page] ?? {};
    const canZoom = getGalleryKind(file) === 'image';
    // `PicturePage` sets this id. The element is looked up at each call because only the current
    // page and its neighbours are rendered.
    const getPicture = () => (canZoom ? document.getElementById(`gallery-${file.id}`) : null);
    const getBounds = () => surface.current?.getBoundingClientRect() ?? new DOMRect();
    const getElements = () => ({bounds: getBounds(), row: row.current, picture: getPicture(), fileId: file.id});
    const close = () => dismissModal({componentId});
    useCloseWithPost(file.post_id, close);
    const {gestureHandlers, turnToPage, fitPicture} = useGalleryGestures({
        surface,
        getBounds,
        row,
        getPicture,
        canZoom,
        page,
        pageCount: files.length,
        // Visible bars stay visible. Hidden ones come back only if the next file is a video.
        onPageChange: next => {
            setPage(next);
            mergeNavigationOptions(componentId, {topBar: {title: files[next]?.name}});
            // A video starts with visible controls, which are shown together with the bars.
            setBarsShown(areShown => areShown || getGalleryKind(files[next]) === 'video');
        },
        // Up and down count alike: 200 pixels in a window 800 pixels high give 0.25.
        onVerticalDrag: distance =>
            backdrop.current?.style.setProperty('--drag-share', String(Math.abs(distance) / window.innerHeight)),
        onTap: () => setBarsShown(!areBarsShown),
        onClose: close,
    });

    // Page 2 lies at `left: 200%`, so the row moves by -200% to show it. This uses `translate`
    // because gestures and animations overwrite `transform`.
    const open = useEffectEvent(() => {
        row.current?.style.setProperty('translate', `${-100 * index}%`);
        animateOpening(getElements());
    });
    // A layout effect runs before the browser paints, so the first page doesn't flash up when
    // another one is opened.
    useLayoutEffect(() => open(), []);
    // Bounds and picture are looked up when the screen disappears, as the window may have changed
    // since the last render.
    useAppearance({onDisappear: () => animateClosing(getElements())});

    usePageKeys(page, files.length, turnToPage);

    const dimensions = useSelector(getDimensions);
    // How far a zoomed picture may move depends on the size of the gallery, so it is fitted again
    // when the dimensions change.
    useDidUpdate(fitPicture, [dimensions]);

    return (
        <div ref={surface} className={`themed ${styles.gallery}`} data-slides {...gestureHandlers}>
            <ThemedStatusBar headerColor="#000000" />
            <div ref={backdrop} className={styles.backdrop} />
            <GalleryPages
                ref={row}
                files={files}
                page={page}
                areBarsShown={areBarsShown}
                onToggleBars={setBarsShown}
                prepare={prepare}
            />
            <GalleryBars
                files={files}
                page={page}
                areShown={areBarsShown}
                progress={progress}
                prepare={prepare}
                onTurnToPage={turnToPage}
                onClose={close}
            />
        </div>
    );
}
