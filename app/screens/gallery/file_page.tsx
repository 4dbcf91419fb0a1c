/*
 * Shows the icon and name of a file that the gallery can't preview, with a button to get it. A
 * press prepares the content first, and then either opens or shares it.
 */
import {shareFile} from '@platform/share_file';
import {showDocument} from '@/actions/files/open_document';
import {FileIcon} from '@/components/files/file_icon';
import {Button} from '@/components/kit/buttons/button';
import {useBusy} from '@/hooks/use_busy';
import {useText} from '@/i18n/use_text';
import {type AnyFile, isDocument} from '@/model/files/files';
import {useDispatch, useSelector} from '@/store/react';
import {canDownloadFilesOnMobile} from '@/store/selectors/config';
import styles from './gallery.module.css';
import type {Prepare} from './use_preparation';

/**
 * A file without a preview. If the server allows downloads, a button opens the file if it is a document, or else shares
 * or saves it.
 */
export function FilePage({file, prepare}: {file: AnyFile; prepare: Prepare}) {
    const text = useText();
    const dispatch = useDispatch();
    const canDownload = useSelector(canDownloadFilesOnMobile);
    const {isBusy, run} = useBusy();
    // Decides three things together: what a press does, what the button says, and whether the note
    // below the name appears.
    const canOpen = isDocument(file);
    const get = async () => {
        const content = await prepare(file);
        // The preparation may give nothing, and the press then ends without opening or sharing
        // anything.
        if (content) {
            // The extension is passed in lower case: "PDF" becomes "pdf", and a missing one
            // becomes an empty string.
            await (canOpen
                ? dispatch(showDocument(file, content, (file.extension ?? '').toLowerCase()))
                : shareFile(content));
        }
    };
    return (
        <div className={styles.file} data-own-taps>
            <FileIcon file={file} size={120} />
            <h2>{file.name}</h2>
            {!canOpen && <p>{text('gallery.unsuppored')}</p>}
            {canDownload && (
                <Button kind="primary" busy={isBusy} onPress={() => run(get)}>
                    {text(canOpen ? 'gallery.open_file' : 'gallery.download_file')}
                </Button>
            )}
        </div>
    );
}
