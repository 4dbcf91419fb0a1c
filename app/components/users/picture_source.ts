interface PictureInputs {
    /** Whether the picture is shown for editing. Without it, `imageUri` is ignored. */
    edit?: boolean;
    /** A picture that the user picked, but has not saved yet. */
    imageUri?: string;
    /** Whether the user removed the picture, but has not saved the change yet. */
    profileImageRemove?: boolean;
    /** The last saved picture of the current user, shown during the upload. */
    profileImageUri?: string;
    /** The picture's URL on the server. Undefined while the user is not loaded. */
    serverUrl?: string;
}

/**
 * Returns the source of the picture to show for a user, if there is one. A change that is not saved yet is shown
 * already.
 */
export function getProfilePictureSource(inputs: PictureInputs): string | undefined {
    const {edit, imageUri, profileImageRemove, profileImageUri, serverUrl} = inputs;
    if (edit && imageUri) {
        return imageUri;
    }
    return profileImageRemove ? undefined : profileImageUri || serverUrl;
}
