import {isOnline} from '@platform/network';
import {useCallback, useEffect, useRef, useState} from 'react';
import {flushSync} from 'react-dom';
import {getFileContent, isAborted} from '@/actions/files/get_file_content';
import {openAfterRequest} from '@/actions/links/open_after_request';
import {tell} from '@/alerts/alerts';
import {type AnyFile, isExternal} from '@/model/files/files';
import {useBackHandler} from '@/navigation/screen_context';
import {useDispatch} from '@/store/react';

/**
 * Downloads a file, unless the device has a copy. Resolves to undefined if the download was cancelled, or after an
 * alert if it failed. A picture of a website that refuses the download is opened in a new tab instead.
 */
export type Prepare = (file: AnyFile) => Promise<File | undefined>;

/**
 * Returns `prepare`, which downloads a file to share, open or play it, and the `progress` from 0 to 1, or undefined. A
 * new download cancels the last one, and so do Back and closing the screen.
 */
export function usePreparation() {
    const dispatch = useDispatch();
    const download = useRef<AbortController>(null);
    const [progress, setProgress] = useState<number>();
    const stop = useCallback(() => download.current?.abort(), []);
    useEffect(() => stop, [stop]);
    useBackHandler(stop, progress !== undefined);

    const prepare: Prepare = async file => {
        stop();
        const controller = new AbortController();
        download.current = controller;
        const isCurrent = () => download.current === controller;
        try {
            const onProgress = (share: number) => isCurrent() && setProgress(share);
            return await dispatch(getFileContent(file, {signal: controller.signal, onProgress}));
        } catch (error) {
            if (!isAborted(error) && isExternal(file) && file.uri && isOnline()) {
                // Many websites let other pages show their pictures, but not read them.
                dispatch(openAfterRequest(file.uri));
            } else if (!isAborted(error)) {
                tell({title: 'mobile.prepare_file.failed_title', text: 'mobile.prepare_file.failed_description'});
            }
            return undefined;
        } finally {
            if (isCurrent()) {
                // Rendered at once, so that the next Back closes the gallery.
                flushSync(() => setProgress(undefined));
            }
        }
    };
    return {progress, prepare};
}
