/*
 * Shows the profile picture, as a button with options where the user may change it and as a plain
 * image where the login provider controls it. The screen owns the pending change; this component
 * displays it and passes on the handlers that alter it.
 */
import {ProfilePicture} from '@/components/users/profile_picture';
import type {UserRecord} from '@/model/users/types';
import {useSelector} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import styles from './edit_profile.module.css';
import {isPictureLocked} from './profile_fields';
import {ProfilePictureButton} from './profile_picture_button';
import type {usePictureChange} from './use_picture_change';

interface Props {
    user: UserRecord;
    picture: ReturnType<typeof usePictureChange>;
}

/**
 * The profile picture. A press lets the user replace or remove it, unless the login provider controls it. `picture`
 * keeps the change until the screen saves it.
 */
export function EditablePicture({user, picture}: Props) {
    const isLocked = isPictureLocked(user.auth_service ?? '', useSelector(getConfig));
    // A pending change outweighs the saved picture. For a user without a saved one, choosing a
    // file gives true, so removal is offered; removing it then gives false, and the option goes
    // away.
    const hasPicture = picture.hasChanged ? !picture.isRemoved : Boolean(user.last_picture_update);
    const image = (
        <ProfilePicture
            userId={user.id}
            size={128}
            edit={!isLocked}
            imageUri={picture.uri}
            profileImageRemove={picture.isRemoved}
            testID="edit_profile.profile_picture"
        />
    );
    return isLocked ? (
        <div className={styles.picture}>{image}</div>
    ) : (
        <ProfilePictureButton
            onChoose={picture.handleUploadProfileImage}
            onRemove={hasPicture ? picture.handleRemoveProfileImage : undefined}
        >
            {image}
        </ProfilePictureButton>
    );
}
