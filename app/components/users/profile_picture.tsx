import {type ComponentProps, type CSSProperties, useEffect} from 'react';
import {getStatusesByIdsBatchedDebounced} from '@/actions/users/statuses';
import {Client4} from '@/client/client4';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {useBrokenImage} from '@/hooks/use_broken_image';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentUserId} from '@/store/selectors/current';
import {getStatusForUserId, getUser} from '@/store/selectors/users/users';
import {getProfileImageUri} from '@/store/selectors/views';
import type {GlobalState} from '@/store/state';
import {concatStyles} from '@/styles/class_names';
import {sameFields} from '@/utils/records';
import {getProfilePictureSource} from './picture_source';
import styles from './profile_picture.module.css';
import {UserStatusIcon} from './user_status_icon';

interface Props {
    userId: string;
    size?: number;
    showStatus?: boolean;
    /** By default, the stored status. */
    status?: string | null;
    /** Shows a camera instead of the status, and the picture at `imageUri`. */
    edit?: boolean;
    /** A picture that the user picked, but has not saved yet. */
    imageUri?: string;
    /** Whether the user removed the picture, but has not saved the change yet. */
    profileImageRemove?: boolean;
    /** Makes the picture a button with these props. */
    button?: ComponentProps<'button'>;
    testID?: string;
}

const getPictureData = (state: GlobalState, userId: string) => ({
    user: getUser(state, userId),
    status: getStatusForUserId(state, userId),
    profileImageUri: getCurrentUserId(state) === userId ? getProfileImageUri(state) : '',
});

/**
 * A user's picture, with the status unless the user is a bot. Loads a missing status, but not a missing user: that one
 * gets a placeholder.
 */
export function ProfilePicture({
    userId,
    size = 128,
    showStatus = true,
    status: statusOverride,
    edit = false,
    imageUri,
    profileImageRemove,
    button,
    testID,
}: Props) {
    const dispatch = useDispatch();
    const {user, profileImageUri, ...stored} = useSelector(state => getPictureData(state, userId), sameFields);
    const status = statusOverride || stored.status;
    const source = getProfilePictureSource({
        edit,
        imageUri,
        profileImageRemove,
        profileImageUri,
        serverUrl: user && Client4.getProfilePictureUrl(userId, user.last_picture_update),
    });
    const [broken, setBroken] = useBrokenImage();

    const hasBadge = (showStatus || edit) && !user?.is_bot;
    const lacksStatus = hasBadge && !edit && user !== undefined && !status;
    useEffect(() => {
        if (lacksStatus) {
            dispatch(getStatusesByIdsBatchedDebounced(userId));
        }
    }, [dispatch, lacksStatus, userId]);

    const Element = button ? 'button' : 'span';
    return (
        <Element
            {...(button as object)}
            className={concatStyles('picture', button?.className)}
            style={{'--size': `${size}px`} as CSSProperties}
            data-testid={testID && `${testID}.${userId}`}
        >
            {source && source !== broken ? (
                <img
                    key={source}
                    src={source}
                    alt=""
                    decoding="async"
                    className={styles.image}
                    onError={() => setBroken(source)}
                />
            ) : (
                <OrvicIcon name="account-outline" size={size} className={styles.placeholder} />
            )}
            {hasBadge && edit && <OrvicIcon name="camera-outline" className={concatStyles('status', styles.camera)} />}
            {hasBadge && !edit && status && <UserStatusIcon status={status} />}
        </Element>
    );
}
