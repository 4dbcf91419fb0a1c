import {hidesDrawings, toJpeg} from './convert_image';

export type CameraMedia = 'photo' | 'video';

const PHOTO_QUALITY = 0.8;

/** Every device plays the first one. Firefox records only the second one. */
const VIDEO_TYPES = ['video/mp4;codecs=avc1,mp4a.40.2', 'video/webm'];

/** Whether a file field can open the device's own camera, as on phones. */
export const hasCameraApp = (): boolean => 'capture' in HTMLInputElement.prototype;

/**
 * Whether the user has forbidden the camera earlier, so that the browser doesn't ask again. A video also needs the
 * microphone.
 */
export async function isCameraBlocked(media: CameraMedia): Promise<boolean> {
    const names: PermissionName[] = media === 'video' ? ['camera', 'microphone'] : ['camera'];
    const permissions = names.map(name => navigator.permissions?.query({name}).catch(() => undefined));
    return (await Promise.all(permissions)).some(permission => permission?.state === 'denied');
}

/** Why the camera can't be opened: the user forbids it, or the device or an insecure page has none. */
export type CameraFault = 'refused' | 'missing';

/** Opens the camera, and for a video also the microphone. Asks the user for permission. */
export async function openCamera(media: CameraMedia): Promise<MediaStream | CameraFault> {
    // A photo is drawn before it becomes a file.
    if (media === 'photo' && hidesDrawings()) {
        return 'missing';
    }
    const video = {facingMode: 'environment', width: {ideal: 1920}, height: {ideal: 1080}};
    try {
        return (await navigator.mediaDevices?.getUserMedia({video, audio: media === 'video'})) ?? 'missing';
    } catch (error) {
        return error instanceof DOMException && error.name === 'NotAllowedError' ? 'refused' : 'missing';
    }
}

export function closeCamera(stream: MediaStream): void {
    for (const track of stream.getTracks()) {
        track.stop();
    }
}

const createFile = (content: Blob, extension: string): File =>
    new File([content], `${Date.now()}.${extension}`, {type: content.type});

/** Reduces the size of a photo. If the browser can't convert it, it stays as it is. */
export async function compressPhoto(photo: File): Promise<File> {
    const content = await toJpeg(photo, PHOTO_QUALITY);
    return content ? new File([content], photo.name.replace(/\.\w+$/, '.jpg'), {type: content.type}) : photo;
}

/** Returns the picture that the element shows, as a JPEG. */
export function takePhoto(view: HTMLVideoElement): Promise<File> {
    const canvas = document.createElement('canvas');
    canvas.width = view.videoWidth;
    canvas.height = view.videoHeight;
    canvas.getContext('2d')?.drawImage(view, 0, 0);
    return new Promise((resolve, reject) =>
        canvas.toBlob(
            photo => (photo ? resolve(createFile(photo, 'jpg')) : reject(new Error('The camera shows no picture.'))),
            'image/jpeg',
            PHOTO_QUALITY,
        ),
    );
}

/** Starts to record a video. The returned function ends the recording. */
export function recordVideo(stream: MediaStream): () => Promise<File> {
    const recorder = new MediaRecorder(stream, {mimeType: VIDEO_TYPES.find(MediaRecorder.isTypeSupported)});
    const parts: Blob[] = [];
    recorder.ondataavailable = ({data}) => parts.push(data);
    // The recording also ends if the camera is unplugged.
    const ended = new Promise(resolve => {
        recorder.onstop = resolve;
    });
    recorder.start();
    return async () => {
        if (recorder.state !== 'inactive') {
            recorder.stop();
        }
        await ended;
        const [type = ''] = recorder.mimeType.split(';');
        return createFile(new Blob(parts, {type}), type.replace('video/', ''));
    };
}
