import {readFile} from '@platform/file_cache';
import {useEffect, useState} from 'react';
import {Client4} from '@/client/client4';
import {type AnyFile, getLocalPath} from '@/model/files/files';

/** Where a video is played from: the copy on the device if there is one, or else the server, which sends it bit by bit. */
export function useVideoSource(file: AnyFile) {
    const {id = '', localPath} = file;
    const path = getLocalPath(file) ?? '';
    const [source, setSource] = useState(localPath);
    const [copy, setCopy] = useState<Blob>();
    useEffect(() => {
        let isWanted = !localPath;
        readFile(path)
            .catch(() => undefined)
            .then(kept => {
                if (isWanted) {
                    setCopy(kept);
                    setSource(kept ? undefined : Client4.getFileUrl(id, Date.now()));
                }
            });
        return () => {
            isWanted = false;
        };
    }, [id, localPath, path]);
    useEffect(() => {
        if (!copy) {
            return undefined;
        }
        const address = URL.createObjectURL(copy);
        setSource(address);
        return () => URL.revokeObjectURL(address);
    }, [copy]);
    return {source, playCopy: setCopy};
}
