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
import {comeIn, goOut} from './flight';
import {Footer} from './footer';
import styles from './gallery.module.css';
import {GalleryPage} from './gallery_page';
import {REST} from './gesture_rules';
import {setPlacement} from './placement';
import {PreparationBar} from './preparation_bar';
import {usePageKeys} from './use_page_keys';
import {usePages} from './use_pages';
import {usePreparation} from './use_preparation';

/** Shows files on the whole screen or beside the channel sidebar, one a page. */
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
    const getRoom = () => surface.current?.getBoundingClientRect() ?? new DOMRect();
    const getScene = () => ({room: getRoom(), row: row.current, picture: getPicture(), fileId: file.id});
    const close = () => dismissModal({componentId});
    const {fingers, turnTo} = usePages({
        surface,
        getRoom,
        row,
        getPicture,
        canZoom,
        page,
        pages: files.length,
        onPage: next => {
            setPage(next);
            // A video begins with its controls, which come with the bars.
            setBars(shown => shown || getGalleryKind(files[next]) === 'video');
        },
        onDrop: distance =>
            backdrop.current?.style.setProperty('--drop', String(Math.abs(distance) / window.innerHeight)),
        onTap: () => setBars(!hasBars),
        onClose: close,
    });

    const begin = useEffectEvent(() => {
        row.current?.style.setProperty('translate', `${-100 * index}%`);
        comeIn(getScene());
    });
    useLayoutEffect(() => begin(), []);
    useAppearance({onDisappear: () => goOut(getScene())});

    usePageKeys(page, files.length, turnTo);

    const {deviceWidth} = useSelector(getDimensions);
    // On a device that was turned, a picture has another size and begins anew.
    useDidUpdate(() => setPlacement(getPicture(), REST), [deviceWidth]);

    const isFooterShown = hasBars && progress === undefined;
    return (
        <div ref={surface} className={`themed ${styles.gallery}`} data-slides {...fingers}>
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
