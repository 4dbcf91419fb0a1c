interface PictureInputs {
    edit?: boolean;
    /** A picture that the user has picked and not yet saved. */
    imageUri?: string;
    /** The user has removed the picture and not yet saved that. */
    profileImageRemove?: boolean;
    /** The signed-in user's last saved picture, shown while it is on its way to the server. */
    profileImageUri?: string;
    /** The picture's address on the server; none while the user is unknown. */
    serverUrl?: string;
}

/** Which picture of a user to show, if any. */
export function pictureSource(inputs: PictureInputs): string | undefined {
    const {edit, imageUri, profileImageRemove, profileImageUri, serverUrl} = inputs;
    if (edit && imageUri) {
        return imageUri;
    }
    return profileImageRemove ? undefined : profileImageUri || serverUrl;
}
