import {DeviceTypes} from '@/model/device';
import {isGeneratedId} from '@/utils/generate_id';
import {hashCode} from '@/utils/hash_code';
import {getExtension, getExtensionFromMime, lookupMimeType} from '@/utils/mime_types';
import {Files} from './constants';
import type {FileInfoRecord} from './types';

/** A file on the server, a local file that is being uploaded, or an image from another website. */
export interface AnyFile extends Partial<FileInfoRecord> {
    type?: string;
    localPath?: string;
    /** The URL from which the gallery loads an image. */
    uri?: string;
}

/** Whether the file is an image from another website, so that the server has no record of it. */
export const isExternal = ({id = ''}: AnyFile): boolean => isGeneratedId(id);

const GENERAL_SUPPORTED_DOCS_FORMAT = [
    'application/json',
    'application/msword',
    'application/pdf',
    'application/rtf',
    'application/vnd.ms-excel',
    'application/vnd.ms-powerpoint',
    'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
    'application/vnd.openxmlformats-officedocument.presentationml.presentation',
    'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
    'application/x-x509-ca-cert',
    'application/xml',
    'text/csv',
    'text/plain',
];

/** The last two are those of iPhones, which most browsers play as well. */
const SUPPORTED_VIDEO_FORMAT = [
    'video/3gpp',
    'video/x-matroska',
    'video/mp4',
    'video/webm',
    'video/quicktime',
    'video/x-m4v',
];

/**
 * Returns the MIME type without parameters: `text/plain; charset=utf-8` gives `text/plain`. Without a type, goes by the
 * extension of the name.
 */
export function getMimeType({mime_type: mimeType, type, name}: AnyFile): string {
    const [known = ''] = (mimeType || type || '').split(';');
    return known || (name ? lookupMimeType(name) : '');
}

export const isGif = (file: AnyFile): boolean => getMimeType(file) === 'image/gif';

/** Whether the file can be shown as an image. A file on the server needs a preview image, unless it is a GIF. */
export const isImage = (file: AnyFile): boolean =>
    Boolean(file.has_preview_image) || isGif(file) || Boolean(file.type?.startsWith('image/'));

/** Whether the file is of a document type that the app can open. */
export const isDocument = (file: AnyFile): boolean => GENERAL_SUPPORTED_DOCS_FORMAT.includes(getMimeType(file));

/** Whether the file is a video in one of the formats that the gallery plays. */
export const isVideo = (file: AnyFile): boolean => SUPPORTED_VIDEO_FORMAT.includes(getMimeType(file));

const EXTENSIONS = {
    image: Files.IMAGE_TYPES,
    code: Files.CODE_TYPES,
    pdf: Files.PDF_TYPES,
    video: Files.VIDEO_TYPES,
    audio: Files.AUDIO_TYPES,
    spreadsheet: Files.SPREADSHEET_TYPES,
    text: Files.TEXT_TYPES,
    word: Files.WORD_TYPES,
    presentation: Files.PRESENTATION_TYPES,
    patch: Files.PATCH_TYPES,
    zip: Files.ZIP_TYPES,
};

export type FileKind = keyof typeof EXTENSIONS | 'other';

const KINDS = Object.entries(EXTENSIONS) as Array<[FileKind, readonly string[]]>;

/** Returns the kind of a file by its field `extension` alone: "other" without it, even if the name ends with one. */
export function getFileType(file?: AnyFile | null): FileKind {
    const extension = file?.extension?.toLowerCase() ?? '';
    return KINDS.find(([, extensions]) => extensions.includes(extension))?.[0] ?? 'other';
}

/**
 * Makes a file name safe to use in a path. Names come from other users, so "/" and ".." could lead to another folder.
 */
export const sanitizeFileName = (text: string): string => text.replace(/[/\\\p{Cc}]/gu, '').replace(/\.{2,}/g, '.');

/**
 * Returns the path of the local copy in a folder. It contains a hash of the id, because several files can have the same
 * name. Undefined if the file has neither a name nor an id with an extension.
 */
export function getLocalFilePathFromFile(
    folder: string,
    {id, name, extension, mime_type: mimeType}: AnyFile,
): string | undefined {
    if (!folder || !(name || (id && extension))) {
        return undefined;
    }
    if (!name) {
        return `${folder}/${sanitizeFileName(`${id}.${extension}`)}`;
    }
    let stem = name;
    let ending = extension || getExtensionFromMime(mimeType);
    if (ending && name.includes(`.${ending}`)) {
        stem = name.replace(`.${ending}`, '');
    } else if (name.includes('.')) {
        ending = getExtension(name);
        stem = name.slice(0, -ending.length - 1);
    }
    return `${folder}/${sanitizeFileName(`${stem}-${hashCode(id)}${ending ? `.${ending}` : ''}`)}`;
}

/** Returns the path of an upload's original or, for any other file, that of the device's copy, which may not exist. */
export function getLocalPath(file: AnyFile): string | undefined {
    const {VIDEOS_PATH, IMAGES_PATH, DOCUMENTS_PATH} = DeviceTypes;
    const folder = isVideo(file) ? VIDEOS_PATH : isImage(file) ? IMAGES_PATH : DOCUMENTS_PATH;
    return file.localPath || getLocalFilePathFromFile(folder, file);
}

const UNITS = [
    ['TB', 1024 ** 4],
    ['GB', 1024 ** 3],
    ['MB', 1024 ** 2],
    ['KB', 1024],
] as const;

/** Formats a size in bytes as a whole number, rounded down: 1.9 MB gives "1 MB". */
export function getFormattedFileSize({size}: {size: number}): string {
    const [unit, bytes] = UNITS.find(([, bytes]) => size > bytes) ?? ['B', 1];
    return `${Math.floor(size / bytes)} ${unit}`;
}
