/*
 * Renders the shared files as a list, where a file's type picks between an image, a video and an
 * icon for its extension. Images and videos are loaded through an object URL that lives as long as
 * the thumbnail shows that path. The icon is built first and handed to the thumbnails as their
 * fallback, so a file that the browser can't decode ends up looking like one without a preview.
 */
import {getSharedFile} from '@platform/shared_content';
import {type ReactNode, useEffect, useState} from 'react';
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import styles from './share.module.css';
import type {ShareFile} from './shared_items';

/** Returns a URL for a shared file. */
function useFileURL(path: string): string | undefined {
    const [url, setURL] = useState<string>();
    useEffect(() => {
        // Created in the effect and not while rendering, so that each URL has a cleanup that
        // revokes it. The first render therefore returns undefined, and the thumbnails stay empty
        // until the state is set.
        const created = URL.createObjectURL(getSharedFile(path));
        setURL(created);
        // Runs when the path changes or the thumbnail unmounts. Until then, the URL keeps the
        // file's data reachable for the page.
        return () => URL.revokeObjectURL(created);
    }, [path]);
    return url;
}

interface ThumbnailProps {
    /** The path of the shared file. */
    uri: string;
    /** Replaces files that the browser can't show. */
    fallback: ReactNode;
}

function ShareImageThumbnail({uri, fallback}: ThumbnailProps) {
    const url = useFileURL(uri);
    const [isBroken, setBroken] = useState(false);
    // With `decoding="async"`, Chromium leaves out some of ten large photos.
    return isBroken ? fallback : url && <img src={url} alt="" onError={() => setBroken(true)} />;
}

function ShareVideoThumbnail({uri, fallback}: ThumbnailProps) {
    const url = useFileURL(uri);
    const [isBroken, setBroken] = useState(false);
    // Browsers block autoplay with sound, so the preview needs `muted` to start by itself.
    return isBroken
        ? fallback
        : url && <video src={url} muted autoPlay loop playsInline onError={() => setBroken(true)} />;
}

const EXTENSION_GLYPHS: Record<string, GlyphName> = {
    csv: 'jumbo-attachment-excel',
    xls: 'jumbo-attachment-excel',
    xlsx: 'jumbo-attachment-excel',
    pdf: 'jumbo-attachment-pdf',
    ppt: 'jumbo-attachment-powerpoint',
    pptx: 'jumbo-attachment-powerpoint',
    zip: 'jumbo-attachment-zip',
};

/**
 * An extension without an entry, such as `txt`, gets the generic glyph.
 */
const ShareFileTypeIcon = ({extension}: {extension: string}) => (
    <OrvicIcon name={EXTENSION_GLYPHS[extension] ?? 'jumbo-attachment-generic'} size={32} />
);

function Preview({file: {type = '', fullPath, extension}}: {file: ShareFile}) {
    const icon = <ShareFileTypeIcon extension={extension} />;
    // For example, `image/png` gives a thumbnail that can fall back to the icon, while
    // `application/pdf` goes straight to the icon.
    if (type.startsWith('image')) {
        return <ShareImageThumbnail uri={fullPath} fallback={icon} />;
    }
    return type.startsWith('video') ? <ShareVideoThumbnail uri={fullPath} fallback={icon} /> : icon;
}

/** Lists the shared files, each with a preview, its size and its name. */
export const ShareAttachmentList = ({files}: {files: ShareFile[]}) => (
    <ul className={styles.files}>
        {files.map(file => (
            <li key={file.fullPath} className={`card ${styles.file}`}>
                <span className={styles.preview}>
                    <Preview file={file} />
                </span>
                <span className="line">{`${file.size} - ${file.filename}`}</span>
            </li>
        ))}
    </ul>
);
