import type {AnyFile} from '@/model/files/files';
import {getGalleryKind} from '@/model/files/gallery';
import {FilePage} from './file_page';
import {PicturePage} from './picture_page';
import type {Prepare} from './use_preparation';
import {VideoPage} from './video_page';

interface Props {
    file: AnyFile;
    isCurrent: boolean;
    hasBars: boolean;
    onBars: (shown: boolean) => void;
    prepare: Prepare;
}

/** One file of the gallery. A video is rendered only on the current page, and so stops when the user turns the page. */
export function GalleryPage({file, isCurrent, hasBars, onBars, prepare}: Props) {
    const kind = getGalleryKind(file);
    if (kind === 'image') {
        return <PicturePage file={file} />;
    }
    if (kind === 'other') {
        return <FilePage file={file} prepare={prepare} />;
    }
    return isCurrent && <VideoPage file={file} hasControls={hasBars} onControls={onBars} prepare={prepare} />;
}
