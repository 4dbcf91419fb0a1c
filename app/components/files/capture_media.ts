import {type CameraMedia, compressPhoto, hasCameraApp, isCameraBlocked, openCamera} from '@platform/camera';
import {pickFiles} from '@platform/pick_files';
import type {Compress} from '@/actions/uploads/draft_files';
import {tell} from '@/alerts/alerts';
import {showModal} from '@/navigation/helpers';

/** Returns whether the camera may be used. If the user has forbidden it earlier, shows how to change that. */
async function hasCameraPermission(media: CameraMedia): Promise<boolean> {
    const isBlocked = await isCameraBlocked(media);
    if (isBlocked) {
        tell({
            title: `mobile.camera_${media}_permission_denied_title`,
            text: `mobile.camera_${media}_permission_denied_description`,
            values: {applicationName: 'Corvantis'},
        });
    }
    return !isBlocked;
}

/** Opens the device's own camera. Elsewhere, the user chooses a file. */
function pickMedia(media: CameraMedia): Promise<File[]> {
    return pickFiles({accept: media === 'photo' ? 'image/*' : 'video/*', fromCamera: true});
}

/** Called with `compress` for large photos. */
type OnCapture = (files: File[], compress?: Compress) => void;

/**
 * Takes a photo or a video, with the device's own camera or, where the browser can't open that, on a screen of the app.
 * Without a camera, the user chooses a file instead. `onCapture` is not called if the user cancels.
 */
export async function captureMedia(media: CameraMedia, onCapture: OnCapture): Promise<void> {
    if (hasCameraApp()) {
        onCapture(await pickMedia(media), media === 'photo' ? compressPhoto : undefined);
    } else if (await hasCameraPermission(media)) {
        const stream = await openCamera(media);
        if (stream === 'missing') {
            onCapture(await pickMedia(media));
        } else if (stream !== 'refused') {
            const passProps = {stream, media, onCapture: (file: File) => onCapture([file])};
            const title = {id: media === 'photo' ? 'camera_type.photo.option' : 'camera_type.video.option'} as const;
            showModal('Camera', title, passProps, {topBar: {visible: false}, background: 'black'});
        }
    }
}
