/*
 * Derives everything in the bars from the list, the current index and the progress, and keeps no
 * state of its own. The close button and the chevrons only call back to the parent, which then
 * passes a new `page`. While `progress` is defined, the progress bar is rendered in addition to
 * the footer, which stays mounted but is inert.
 */
import {IconButton} from '@/components/kit/buttons/icon_button';
import {TopBar} from '@/components/kit/top_bar';
import {useText} from '@/i18n/use_text';
import type {AnyFile} from '@/model/files/files';
import {Footer} from './footer';
import styles from './gallery.module.css';
import {PreparationBar} from './preparation_bar';
import type {Prepare} from './use_preparation';

interface Props {
    /**
     * With a single file, the title and the chevrons are left out. If there is no file at `page`,
     * the footer gets an empty object.
     */
    files: readonly AnyFile[];
    /** The index of the current file. */
    page: number;
    /**
     * Sets only the `data-hidden` attribute. The bars are rendered in either case.
     */
    areShown: boolean;
    /** The progress of a download, from 0 to 1. It is shown even if the bars are hidden. */
    progress?: number;
    prepare: Prepare;
    /**
     * Gets the index of the neighbouring page. The chevrons are disabled at both ends, so it stays
     * within the list.
     */
    onTurnToPage: (page: number) => void;
    onClose: () => void;
}

/** The bars above and below the current file. During a download, the lower one shows its progress. */
export function GalleryBars({files, page, areShown, progress, prepare, onTurnToPage, onClose}: Props) {
    const text = useText();
    // Screen readers and the Tab key reach the hidden bars, too. Without them, nothing would close the gallery.
    const hidden = !areShown || undefined;
    // The title counts from 1, so page 0 of three files is passed on as index 1 and total 3.
    // Progress is compared with undefined because 0 already means a running download. The inert
    // footer can't be pressed then, so its button doesn't start another one.
    return (
        <>
            <div className={styles.top} data-hidden={hidden}>
                <TopBar
                    title={files.length > 1 && text('mobile.gallery.title', {index: page + 1, total: files.length})}
                    left={
                        <IconButton
                            icon="close"
                            label={text('mobile.share_extension.error_close')}
                            testID="screen.back.button"
                            onPress={onClose}
                        />
                    }
                    right={
                        files.length > 1 && (
                            <>
                                <IconButton
                                    data-repeatable
                                    icon="chevron-left"
                                    label={text('gallery.previous')}
                                    disabled={page === 0}
                                    onPress={() => onTurnToPage(page - 1)}
                                />
                                <IconButton
                                    data-repeatable
                                    icon="chevron-right"
                                    label={text('gallery.next')}
                                    disabled={page === files.length - 1}
                                    onPress={() => onTurnToPage(page + 1)}
                                />
                            </>
                        )
                    }
                />
            </div>
            <p role="status" className="visually-hidden">
                {files[page]?.name}
            </p>
            <div className={styles.bottom} data-hidden={hidden} inert={progress !== undefined}>
                <Footer file={files[page] ?? {}} prepare={prepare} />
            </div>
            {progress !== undefined && (
                <div className={styles.bottom}>
                    <PreparationBar progress={progress} />
                </div>
            )}
        </>
    );
}
