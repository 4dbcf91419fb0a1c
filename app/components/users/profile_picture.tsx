import {type CSSProperties, useEffect} from 'react';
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
import {pictureSource} from './picture_source';
import styles from './profile_picture.module.css';
import {UserStatusIcon} from './user_status_icon';

interface Props {
    userId: string;
    size?: number;
    showStatus?: boolean;
    /** The stored status when left out. */
    status?: string | null;
    /** A camera takes the status's place. */
    edit?: boolean;
    imageUri?: string;
    profileImageRemove?: boolean;
    testID?: string;
}

const getPictured = (state: GlobalState, userId: string) => ({
    user: getUser(state, userId),
    status: getStatusForUserId(state, userId),
    profileImageUri: getCurrentUserId(state) === userId ? getProfileImageUri(state) : '',
});

/** A user's round picture. */
export function ProfilePicture({
    userId,
    size = 128,
    showStatus = true,
    status: givenStatus,
    edit = false,
    imageUri,
    profileImageRemove,
    testID,
}: Props) {
    const dispatch = useDispatch();
    const {user, profileImageUri, ...stored} = useSelector(state => getPictured(state, userId), sameFields);
    const status = givenStatus || stored.status;
    const source = pictureSource({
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

    return (
        <span
            className="picture"
            style={{'--size': `${size}px`} as CSSProperties}
            data-testid={testID && `${testID}.${userId}`}
        >
            {source && source !== broken ? (
                <img
                    key={source}
                    src={source}
                    width={size}
                    height={size}
                    alt=""
                    decoding="async"
                    draggable={false}
                    className={styles.image}
                    onError={() => setBroken(source)}
                />
            ) : (
                <OrvicIcon name="account-outline" size={size} className={styles.placeholder} />
            )}
            {hasBadge && edit && <OrvicIcon name="camera-outline" className={concatStyles('status', styles.camera)} />}
            {hasBadge && !edit && status && <UserStatusIcon status={status} />}
        </span>
    );
}
