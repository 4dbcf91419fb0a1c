import {useCallback, useEffect, useRef, useState} from 'react';
import {flushSync} from 'react-dom';
import {getFileContent, isAborted} from '@/actions/files/get_file_content';
import {tell} from '@/alerts/alerts';
import type {AnyFile} from '@/model/files/files';
import {useBackHandler} from '@/navigation/screen_context';
import {useDispatch} from '@/store/react';

/** Brings a file to the device. Gives nothing when that failed, which the user was told, or was stopped. */
export type Prepare = (file: AnyFile) => Promise<File | undefined>;

/** Gets files ready to be shared, opened or played, one at a time. Back stops that, and so does closing the screen. */
export function usePreparation() {
    const dispatch = useDispatch();
    const transfer = useRef<AbortController>(null);
    /** From 0 to 1 while a file is on its way. */
    const [progress, setProgress] = useState<number>();
    const stop = useCallback(() => transfer.current?.abort(), []);
    useEffect(() => stop, [stop]);
    useBackHandler(stop, progress !== undefined);

    const prepare: Prepare = async file => {
        stop();
        const own = new AbortController();
        transfer.current = own;
        const isCurrent = () => transfer.current === own;
        try {
            const onProgress = (share: number) => isCurrent() && setProgress(share);
            return await dispatch(getFileContent(file, {signal: own.signal, onProgress}));
        } catch (error) {
            if (!isAborted(error)) {
                tell({title: 'mobile.prepare_file.failed_title', text: 'mobile.prepare_file.failed_description'});
            }
            return undefined;
        } finally {
            if (isCurrent()) {
                // Once the file is there, Back closes the gallery again.
                flushSync(() => setProgress(undefined));
            }
        }
    };
    return {progress, prepare};
}
