/*
 * Wraps a picture in a button that opens a menu for taking, choosing or removing a profile
 * picture. The camera and both file pickers hand their result to the same function, which checks
 * the type, then the size, and passes only a suitable file to onChoose. Nothing is uploaded here;
 * the caller decides what happens with the file. Removal goes straight to onRemove and is offered
 * only when that is given.
 */
import {pickFiles} from '@platform/pick_files';
import type {ReactNode} from 'react';
import {tell} from '@/alerts/alerts';
import {captureMedia} from '@/components/files/capture_media';
import {type FormatText, useText} from '@/i18n/use_text';
import {blurPostDraft} from '@/model/events';
import {getFormattedFileSize} from '@/model/files/files';
import {Alert} from '@/navigation/alert';
import {showModalOverCurrentContext} from '@/navigation/helpers';
import {lookupMimeType} from '@/utils/mime_types';
import styles from './edit_profile.module.css';

/**
 * Equals 20,971,520 bytes. A file of exactly this size still passes, as isSuitable refuses only
 * larger ones.
 */
const MAX_SIZE_BYTES = 20 * 1024 * 1024;

/** The image types that the server accepts, under all names that devices use for them. */
export const VALID_MIME_TYPES = [
    'image/jpeg',
    'image/jpg',
    'image/jp_',
    'application/jpg',
    'application/x-jpg',
    'image/pjpeg',
    'image/pipeg',
    'image/vnd.swiftview-jpeg',
    'image/x-xbitmap',
    'image/png',
    'application/png',
    'application/x-png',
    'image/bmp',
    'image/x-bmp',
    'image/x-bitmap',
    'image/x-win-bitmap',
    'image/x-windows-bmp',
    'image/ms-bmp',
    'image/x-ms-bmp',
    'application/bmp',
    'application/x-bmp',
    'application/x-win-bitmap',
];

const onShowUnsupportedMimeTypeWarning = () => tell('mobile.file_upload.unsupportedMimeType');

const onShowFileSizeWarning = (text: FormatText) =>
    Alert.alert(text('file_upload.fileAbove', {max: getFormattedFileSize({size: MAX_SIZE_BYTES})}));

/** Returns whether the file can be a profile picture. If not, shows an alert with the reason. */
function isSuitable(text: FormatText, file: File): boolean {
    // A File has an empty type when the browser can't tell it, so the name decides then. The type
    // is checked before the size, and a file that fails both shows only one alert.
    if (!VALID_MIME_TYPES.includes(file.type || lookupMimeType(file.name))) {
        onShowUnsupportedMimeTypeWarning();
        return false;
    }
    if (file.size > MAX_SIZE_BYTES) {
        onShowFileSizeWarning(text);
        return false;
    }
    return true;
}

interface Props {
    onChoose: (picture: File) => void;
    /** Left out while the user has no picture. */
    onRemove?: () => void;
    /** The picture. */
    children: ReactNode;
}

/** A button that lets the user take, choose or remove a profile picture. An unsuitable file only shows an alert. */
export function ProfilePictureButton({onChoose, onRemove, children}: Props) {
    const text = useText();
    // Takes a list, as pickFiles gives one, and uses just its first file. An empty list does
    // nothing.
    const choose = ([file]: Array<File | undefined>) => {
        if (file && isSuitable(text, file)) {
            onChoose(file);
        }
    };
    const pick = (accept: string) => async () => choose(await pickFiles({accept}));
    const showFileAttachmentOptions = () => {
        blurPostDraft();
        showModalOverCurrentContext('OptionsModal', {
            items: [
                {
                    text: text('mobile.file_upload.camera_photo'),
                    icon: 'camera-outline',
                    // A photo that is to be compressed goes through that before the check, so the
                    // size limit applies to the result. Without a photo, undefined is passed on
                    // and choose ignores it.
                    action: () =>
                        captureMedia('photo', async ([photo], compress) =>
                            choose([photo && compress ? await compress(photo) : photo]),
                        ),
                },
                {
                    text: text('mobile.file_upload.library'),
                    icon: 'file-image-outline',
                    action: pick('image/*'),
                },
                {
                    text: text('mobile.file_upload.browse'),
                    icon: 'file-outline',
                    action: pick(VALID_MIME_TYPES.join()),
                },
                ...(onRemove
                    ? [
                          {
                              text: text('mobile.edit_profile.remove_profile_photo'),
                              icon: 'trash-can-outline' as const,
                              tone: 'danger' as const,
                              action: onRemove,
                          },
                      ]
                    : []),
            ],
        });
    };
    return (
        <button
            type="button"
            className={styles.picture}
            aria-label={text('mobile.file_upload.library')}
            onClick={showFileAttachmentOptions}
        >
            {children}
        </button>
    );
}
