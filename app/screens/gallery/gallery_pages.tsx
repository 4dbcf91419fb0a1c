import type {Ref} from 'react';
import type {AnyFile} from '@/model/files/files';
import {getGalleryKind} from '@/model/files/gallery';
import {FilePage} from './file_page';
import styles from './gallery.module.css';
import {PicturePage} from './picture_page';
import type {Prepare} from './use_preparation';
import {VideoPage} from './video_page';

interface Props {
    files: readonly AnyFile[];
    /** The index of the current file. */
    page: number;
    /** Whether the bars of the gallery are visible. */
    areBarsShown: boolean;
    onToggleBars: (areShown: boolean) => void;
    prepare: Prepare;
    ref: Ref<HTMLDivElement>;
}

/**
 * Lays out the files side by side, one on each page, and renders only the current page and its neighbours. The gallery
 * moves the row with `ref`.
 */
export function GalleryPages({files, page, areBarsShown, onToggleBars, prepare, ref}: Props) {
    const renderFile = (file: AnyFile, isCurrent: boolean) => {
        switch (getGalleryKind(file)) {
            case 'image':
                return <PicturePage file={file} />;
            case 'video':
                // A video stops when the user turns the page.
                return (
                    isCurrent && (
                        <VideoPage
                            file={file}
                            areControlsShown={areBarsShown}
                            onToggleControls={onToggleBars}
                            prepare={prepare}
                        />
                    )
                );
            default:
                return <FilePage file={file} prepare={prepare} />;
        }
    };
    return (
        <div ref={ref} className={styles.row}>
            {files.map(
                (file, index) =>
                    Math.abs(index - page) < 2 && (
                        <div
                            key={file.id}
                            className={styles.page}
                            style={{left: `${100 * index}%`}}
                            inert={index !== page}
                        >
                            {renderFile(file, index === page)}
                        </div>
                    ),
            )}
        </div>
    );
}
