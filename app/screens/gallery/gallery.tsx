import {useEffectEvent, useLayoutEffect, useRef, useState} from 'react';
import {ThemedStatusBar} from '@/components/frame/themed_status_bar';
import {IconButton} from '@/components/kit/buttons/icon_button';
import {TopBar} from '@/components/kit/top_bar';
import {useDidUpdate} from '@/hooks/use_did_update';
import {useText} from '@/i18n/use_text';
import {getGalleryKind} from '@/model/files/gallery';
import {dismissModal} from '@/navigation/helpers';
import {useAppearance, useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useSelector} from '@/store/react';
import {getDimensions} from '@/store/selectors/device';
import {Footer} from './footer';
import styles from './gallery.module.css';
import {GalleryPage} from './gallery_page';
import {IDENTITY} from './gesture_rules';
import {animateClosing, animateOpening} from './open_close_animation';
import {PreparationBar} from './preparation_bar';
import {setTransform} from './transform';
import {useGalleryGestures} from './use_gallery_gestures';
import {usePageKeys} from './use_page_keys';
import {usePreparation} from './use_preparation';

/**
 * Shows files one per page, full screen or beside the channel sidebar. `useGalleryGestures` turns the pages and zooms
 * the pictures, by the rules in `gesture_rules.ts`.
 */
export function Gallery({index, files}: ScreenProps['Gallery']) {
    const text = useText();
    const componentId = useComponentId();
    const [page, setPage] = useState(index);
    const [hasBars, setBars] = useState(true);
    const {progress, prepare} = usePreparation();
    const surface = useRef<HTMLDivElement>(null);
    const backdrop = useRef<HTMLDivElement>(null);
    const row = useRef<HTMLDivElement>(null);

    const file = files[page] ?? {};
    const canZoom = getGalleryKind(file) === 'image';
    const getPicture = () => (canZoom ? document.getElementById(`gallery-${file.id}`) : null);
    const getBounds = () => surface.current?.getBoundingClientRect() ?? new DOMRect();
    const getElements = () => ({bounds: getBounds(), row: row.current, picture: getPicture(), fileId: file.id});
    const close = () => dismissModal({componentId});
    const {gestureHandlers, turnToPage} = useGalleryGestures({
        surface,
        getBounds,
        row,
        getPicture,
        canZoom,
        page,
        pages: files.length,
        onPage: next => {
            setPage(next);
            // A video starts with visible controls, which are shown together with the bars.
            setBars(shown => shown || getGalleryKind(files[next]) === 'video');
        },
        onVerticalDrag: distance =>
            backdrop.current?.style.setProperty('--drag-share', String(Math.abs(distance) / window.innerHeight)),
        onTap: () => setBars(!hasBars),
        onClose: close,
    });

    const open = useEffectEvent(() => {
        row.current?.style.setProperty('translate', `${-100 * index}%`);
        animateOpening(getElements());
    });
    useLayoutEffect(() => open(), []);
    useAppearance({onDisappear: () => animateClosing(getElements())});

    usePageKeys(page, files.length, turnToPage);

    const {deviceWidth} = useSelector(getDimensions);
    // After a rotation, the picture has another size: its zoom is reset.
    useDidUpdate(() => setTransform(getPicture(), IDENTITY), [deviceWidth]);

    const isFooterShown = hasBars && progress === undefined;
    return (
        <div ref={surface} className={`themed ${styles.gallery}`} data-slides {...gestureHandlers}>
            <ThemedStatusBar headerColor="#000000" />
            <div ref={backdrop} className={styles.backdrop} />
            <div ref={row} className={styles.row}>
                {files.map(
                    (item, place) =>
                        Math.abs(place - page) < 2 && (
                            <div
                                key={item.id}
                                className={styles.page}
                                style={{left: `${100 * place}%`}}
                                inert={place !== page}
                            >
                                <GalleryPage
                                    file={item}
                                    isCurrent={place === page}
                                    hasBars={hasBars}
                                    onBars={setBars}
                                    prepare={prepare}
                                />
                            </div>
                        ),
                )}
            </div>
            <div className={styles.top} inert={!hasBars}>
                <TopBar
                    title={files.length > 1 && text('mobile.gallery.title', {index: page + 1, total: files.length})}
                    left={
                        <IconButton
                            icon="close"
                            label={text('mobile.share_extension.error_close')}
                            testID="screen.back.button"
                            onPress={close}
                        />
                    }
                />
            </div>
            <div className={styles.bottom} inert={!isFooterShown}>
                <Footer file={file} prepare={prepare} />
            </div>
            {progress !== undefined && (
                <div className={styles.bottom}>
                    <PreparationBar progress={progress} />
                </div>
            )}
        </div>
    );
}
