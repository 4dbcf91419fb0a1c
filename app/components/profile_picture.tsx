/*
 * Draws a user's round picture with a small badge at its lower right. User, status and stored
 * image URI come from the store; `pictureSource` turns them and the props into one image source,
 * and an outline icon stands in when there is none or it failed to load. The badge holds a camera
 * while editing, otherwise the status. If a status is due but the store has none, an effect
 * requests it, and the badge appears once the selector returns one.
 */
import {useEffect, useState} from 'react';
import {useDispatch, useSelector} from 'react-redux';
import {getStatusesByIdsBatchedDebounced} from '@/actions/users/statuses';
import {Client4} from '@/client/client4';
import {useTheme} from '@/hooks/use_theme';
import {getCurrentUserId} from '@/store/selectors/current';
import {getStatusForUserId, getUser} from '@/store/selectors/users';
import {getProfileImageUri} from '@/store/selectors/views';
import type {GlobalState} from '@/store/state';
import type {AppDispatch} from '@/store/store';
import {concatStyles, makeStyleSheetFromTheme} from '@/styles/style_sheet';
import {changeOpacity} from '@/utils/colors';
import {OrvicIcon} from './orvic_icon';
import {pictureSource} from './picture_source';
import {UserStatusIcon} from './user_status_icon';

interface Props {
    userId: string;
    size?: number;
    showStatus?: boolean;
    /** The stored status when left out. */
    status?: string | null;
    /**
     * Sizes the camera as well as the status icon, in px.
     */
    statusSize?: number;
    /** For the badge, which stands on the colour of what lies behind the picture. */
    statusClassName?: string;
    /** A camera takes the status's place. */
    edit?: boolean;
    imageUri?: string;
    profileImageRemove?: boolean;
    testID?: string;
}

/**
 * The frame is `relative` so that the badge is placed against the picture, 3 px beyond its edges.
 */
const getStyles = makeStyleSheetFromTheme(theme => ({
    frame: {position: 'relative', display: 'inline-flex', flex: 'none'},
    picture: {borderRadius: '50%', background: changeOpacity(theme.centerChannelColor, 0.08), objectFit: 'cover'},
    placeholder: {padding: '12.5%', color: changeOpacity(theme.centerChannelColor, 0.56)},
    badge: {
        position: 'absolute',
        right: -3,
        bottom: -3,
        display: 'flex',
        border: `1px solid ${theme.centerChannelBg}`,
        borderRadius: '50%',
        background: theme.centerChannelBg,
    },
    camera: {padding: '20%', color: changeOpacity(theme.centerChannelColor, 0.75)},
}));

/** A user's round picture. */
export function ProfilePicture({
    userId,
    size = 128,
    showStatus = true,
    status: givenStatus,
    statusSize = 14,
    statusClassName,
    edit = false,
    imageUri,
    profileImageRemove,
    testID,
}: Props) {
    const styles = getStyles(useTheme());
    const dispatch = useDispatch<AppDispatch>();
    const user = useSelector((state: GlobalState) => getUser(state, userId));
    // With `||`, null and an empty text fall back to the store too.
    const status = useSelector((state: GlobalState) => givenStatus || getStatusForUserId(state, userId));
    // Read for the current user alone, so that their stored image can't appear on someone else's
    // picture.
    const profileImageUri = useSelector((state: GlobalState) =>
        getCurrentUserId(state) === userId ? getProfileImageUri(state) : '',
    );
    const source = pictureSource({
        edit,
        imageUri,
        profileImageRemove,
        profileImageUri,
        serverUrl: user && Client4.getProfilePictureUrl(userId, user.last_picture_update),
    });
    // Keeps the source that failed, not a flag: a new source differs from it and is tried at once,
    // without a reset.
    const [broken, setBroken] = useState<string>();

    // Bots get neither status nor camera, even with `edit`. A user who isn't loaded yet doesn't
    // count as a bot.
    const hasBadge = (showStatus || edit) && !user?.is_bot;
    // Waits for the user, since a bot can't be told apart before. As a boolean it restarts the
    // effect only when it flips, so a reply without a status causes no second request.
    const lacksStatus = hasBadge && !edit && user !== undefined && !status;
    useEffect(() => {
        if (lacksStatus) {
            dispatch(getStatusesByIdsBatchedDebounced(userId));
        }
    }, [dispatch, lacksStatus, userId]);

    return (
        <span className={styles.frame} data-testid={testID && `${testID}.${userId}`}>
            {source && source !== broken ? (
                <img
                    key={source}
                    src={source}
                    width={size}
                    height={size}
                    alt=""
                    decoding="async"
                    draggable={false}
                    className={styles.picture}
                    onError={() => setBroken(source)}
                />
            ) : (
                <OrvicIcon
                    name="account-outline"
                    size={size}
                    className={concatStyles(styles.picture, styles.placeholder)}
                />
            )}
            {hasBadge && (edit || status) && (
                <span className={concatStyles(styles.badge, statusClassName)}>
                    {edit ? (
                        <OrvicIcon name="camera-outline" size={statusSize} className={styles.camera} />
                    ) : (
                        <UserStatusIcon status={status} size={statusSize} />
                    )}
                </span>
            )}
        </span>
    );
}
