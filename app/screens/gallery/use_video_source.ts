import {readFile} from '@platform/file_cache';
import {useEffect, useState} from 'react';
import {Client4} from '@/client/client4';
import {type AnyFile, getLocalPath} from '@/model/files/files';

/**
 * Returns the URL of a video as `source`: of the downloaded copy if there is one, otherwise of the stream from the
 * server. Undefined until the cache is read. `hasCopy` tells which of them it is. `playCopy` switches to a copy that was
 * downloaded since, given as a blob.
 */
export function useVideoSource(file: AnyFile) {
    const {id = '', localPath} = file;
    const path = getLocalPath(file) ?? '';
    const [source, setSource] = useState(localPath);
    const [copy, setCopy] = useState<Blob>();
    useEffect(() => {
        let isNeeded = !localPath;
        readFile(path)
            .catch(() => undefined)
            .then(stored => {
                if (isNeeded) {
                    setCopy(stored);
                    setSource(stored ? undefined : Client4.getFileUrl(id, Date.now()));
                }
            });
        return () => {
            isNeeded = false;
        };
    }, [id, localPath, path]);
    useEffect(() => {
        if (!copy) {
            return undefined;
        }
        const url = URL.createObjectURL(copy);
        setSource(url);
        return () => URL.revokeObjectURL(url);
    }, [copy]);
    return {source, hasCopy: copy !== undefined, playCopy: setCopy};
}
