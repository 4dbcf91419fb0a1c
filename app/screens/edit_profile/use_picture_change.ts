import {shrinkPicture} from '@platform/convert_image';
import {useEffect, useState} from 'react';
import {removeProfileImage, uploadProfileImage} from '@/actions/users/own_profile';
import {isPermanentError} from '@/model/server_error';
import {useDispatch} from '@/store/react';

/** Sharp in every place that shows it. A photo of full size would freeze the app of all who see it. */
const MAX_SIDE_PX = 512;

/** A new picture, or the removal of the current one. */
type PictureChange = {file: File; uri: string} | 'removed';

/**
 * Holds the user's change of the profile picture, which the screen shows before `save` sends it. If the server
 * rejects the change, it is dropped.
 */
export function usePictureChange() {
    const dispatch = useDispatch();
    const [change, setChange] = useState<PictureChange>();
    const uri = typeof change === 'object' ? change.uri : undefined;
    useEffect(() => () => URL.revokeObjectURL(uri ?? ''), [uri]);

    const upload = async (userId: string, file: File) => {
        const picture = await shrinkPicture(file, MAX_SIDE_PX);
        // A separate URL: other screens show the picture during the upload, and this screen can close before that ends.
        const shownUri = URL.createObjectURL(picture);
        const result = await dispatch(uploadProfileImage(userId, picture, shownUri));
        URL.revokeObjectURL(shownUri);
        return result;
    };
    return {
        hasChanged: change !== undefined,
        isRemoved: change === 'removed',
        /** The URL of the new picture. */
        uri,
        /** Shows the file as the new picture. Only `save` uploads it. */
        handleUploadProfileImage: (file: File) => setChange({file, uri: URL.createObjectURL(file)}),
        handleRemoveProfileImage: () => setChange('removed'),
        async save(userId: string): Promise<{error?: unknown}> {
            if (!change) {
                return {};
            }
            const {error} = await (change === 'removed'
                ? dispatch(removeProfileImage(userId))
                : upload(userId, change.file));
            if (error && isPermanentError(error)) {
                // The server would reject the same picture again.
                setChange(undefined);
            }
            return {error};
        },
    };
}
