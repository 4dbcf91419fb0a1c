/*
 * Shows a live stream and turns presses of one shutter button into a file. A photo takes one
 * press, a video takes two: the first starts the recording and stores its stop function, the
 * second calls it. The file goes to `onCapture` after the modal is dismissed.
 */
import {closeCamera, recordVideo, takePhoto} from '@platform/camera';
import {useEffect, useRef, useState} from 'react';
import {IconButton} from '@/components/kit/buttons/icon_button';
import {useBusy} from '@/hooks/use_busy';
import {useText} from '@/i18n/use_text';
import {dismissModal} from '@/navigation/helpers';
import {useComponentId} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {concatStyles} from '@/styles/class_names';
import styles from './camera.module.css';

/** Shows the picture of an open camera, and takes one photo or video. Closes the camera when it is closed itself. */
export function Camera({stream, media, onCapture}: ScreenProps['Camera']) {
    const text = useText();
    const componentId = useComponentId();
    const {run} = useBusy();
    const view = useRef<HTMLVideoElement>(null);
    // Set while a video is being recorded, undefined before. In photo mode it stays undefined.
    const [stopRecording, setStopRecording] = useState<() => Promise<File>>();
    useEffect(() => {
        if (view.current) {
            view.current.srcObject = stream;
        }
        // This screen owns the stream it is given. The camera is also closed if another stream
        // replaces it.
        return () => closeCamera(stream);
    }, [stream]);

    const capture = async () => {
        if (media === 'video' && !stopRecording) {
            const stop = recordVideo(stream);
            // React calls a function passed to a state setter as an updater. Without the wrapper
            // it would call `stop` at once and store the resulting promise.
            setStopRecording(() => stop);
        } else if (view.current) {
            // While recording, this ends the video and waits for its file. Otherwise the optional
            // call gives undefined and a photo is taken. If either fails, the lines below don't
            // run and the screen stays open.
            const file = await (stopRecording?.() ?? takePhoto(view.current));
            dismissModal({componentId});
            onCapture(file);
        }
    };
    const label = media === 'photo' ? 'camera_type.photo.option' : 'camera_type.video.option';
    return (
        <main className={styles.camera} data-testid="camera.screen">
            <video ref={view} className={styles.view} autoPlay muted playsInline />
            <IconButton
                icon="close"
                label={text('mobile.share_extension.error_close')}
                className={styles.close}
                onPress={() => dismissModal({componentId})}
            />
            <button
                type="button"
                className={concatStyles(styles.shutter, media === 'video' && styles.video)}
                aria-label={text(stopRecording ? 'mobile.camera.stop' : label)}
                aria-pressed={media === 'video' ? stopRecording !== undefined : undefined}
                data-testid="camera.shutter"
                onClick={() => run(capture)}
            />
        </main>
    );
}
