import {copyLoadingText} from '@platform/clipboard';
import {shareFile} from '@platform/share_file';
import {Client4} from '@/client/client4';
import {IconButton} from '@/components/kit/buttons/icon_button';
import {useBusy} from '@/hooks/use_busy';
import {useCopyProtection} from '@/hooks/use_copy_protection';
import {useText} from '@/i18n/use_text';
import {type AnyFile, isExternal} from '@/model/files/files';
import {showToast} from '@/navigation/toast';
import {useSelector} from '@/store/react';
import {canDownloadFilesOnMobile} from '@/store/selectors/config';
import {canGetPublicLinks} from '@/store/selectors/posts/post_permissions';
import {getPost} from '@/store/selectors/posts/posts';
import {FileAuthor} from './file_author';
import styles from './footer.module.css';
import type {Prepare} from './use_preparation';

interface Props {
    file: AnyFile;
    prepare: Prepare;
}

function CopyLink({fileId}: {fileId: string}) {
    const text = useText();
    const {isBusy, run} = useBusy();
    const copy = async () => {
        await copyLoadingText(Client4.getFilePublicLink(fileId).then(({link}) => link));
        await new Promise<void>(resolve => showToast(text('mobile.public_link.copied'), resolve));
    };
    return (
        <IconButton
            icon="link-variant"
            label={text('get_post_link_modal.title')}
            // Unlike a disabled button, it keeps the focus.
            aria-disabled={isBusy}
            // A failure needs no message: the button is enabled again, and the user can retry.
            onPress={() => run(copy).catch(() => undefined)}
        />
    );
}

/** Shows who shared the file and where, with buttons to copy its link and to share or save it, if allowed. */
export function Footer({file, prepare}: Props) {
    const text = useText();
    const isProtected = useCopyProtection();
    const hasLink = useSelector(state => canGetPublicLinks(state, getPost(state, file.post_id ?? '')));
    const canDownload = useSelector(canDownloadFilesOnMobile);
    // The server gives links only to files of sent messages.
    const isSent = Boolean(file.post_id) && !isExternal(file);
    const share = async () => {
        const content = await prepare(file);
        if (content) {
            await shareFile(content);
        }
    };
    return (
        <div className={styles.footer}>
            <FileAuthor file={file} />
            {hasLink && !isProtected && isSent && <CopyLink key={file.id} fileId={file.id ?? ''} />}
            {canDownload && <IconButton icon="export-variant" label={text('gallery.download_file')} onPress={share} />}
        </div>
    );
}
