/*
 * Shows the custom status in the drawer and reports changes that failed. A change comes from two
 * places: the status screen announces its result through the `set_custom_status` event, and the
 * clear button waits for its own request. Both record a failure in `failedAt` as the status stored
 * at that moment. Comparing it with the stored status on each render decides whether the error
 * takes the place of the expiry time.
 */
import {letTypeAhead} from '@platform/typed_ahead';
import {useEffect, useState} from 'react';
import {unsetCustomStatus} from '@/actions/users/custom_status';
import {EmojiView} from '@/components/emoji_view';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Row} from '@/components/kit/rows/row';
import {CustomStatusClearButton} from '@/components/users/custom_status_clear_button';
import {CustomStatusExpiry} from '@/components/users/custom_status_expiry';
import {useCustomStatus} from '@/hooks/use_custom_status';
import {useText} from '@/i18n/use_text';
import {AppEventEmitter} from '@/model/events';
import {closeSettingsSideMenu, showModal} from '@/navigation/helpers';
import {useDispatch, useSelector, useStore} from '@/store/react';
import {getCurrentUser} from '@/store/selectors/current';
import {isCustomStatusExpirySupported} from '@/store/selectors/users/custom_status';
import type {GlobalState} from '@/store/state';

/**
 * Always gives a value, an empty string if there is no user or status. A failure with no status
 * set can thus be told apart from no failure, which is undefined.
 */
const getStored = (state: GlobalState) => getCurrentUser(state)?.props?.customStatus ?? '';

/**
 * The custom status of the user, with a button that clears it. A press on the status opens the screen to change it. The
 * drawer closes once a new status was set.
 */
export function CustomStatusRow() {
    const text = useText();
    const dispatch = useDispatch();
    const {getState} = useStore();
    const status = useCustomStatus();
    const hasExpiry = useSelector(isCustomStatusExpirySupported);
    /** The stored status when a change failed. The error is hidden once the status has changed. */
    const [failedAt, setFailedAt] = useState<string>();
    // No effect is needed to hide the error. If a change fails while "A" is stored, `failedAt` is
    // "A" and the error shows; once "B" is stored, the comparison is false. Initially `failedAt`
    // is undefined, which `getStored` does not return.
    const hasFailed = useSelector(getStored) === failedAt;
    // A status without an emoji is treated as none: the row shows the default icon and title, and
    // there is no clear button.
    const shown = status?.emoji ? status : undefined;

    // The returned function of `on` is the cleanup of the effect, so the listener lasts as long as
    // the row is mounted.
    useEffect(
        () =>
            AppEventEmitter.on('set_custom_status', error => {
                // Reads the store when the event arrives. A value taken from the render would be
                // stale, since the effect does not run again when the status changes.
                setFailedAt(error ? getStored(getState()) : undefined);
                // After an error the drawer stays open, because the message is shown in this row.
                if (!error) {
                    closeSettingsSideMenu();
                }
            }),
        [getState],
    );

    // Unlike a new status, clearing one leaves the drawer open.
    const clear = async () => {
        // Hides an earlier error while the new attempt runs. If that fails too, the error comes
        // back.
        setFailedAt(undefined);
        const {error} = await dispatch(unsetCustomStatus());
        if (error) {
            setFailedAt(getStored(getState()));
        }
    };
    // Shown only when the server supports expiry and the status has both a duration and an end
    // time.
    const expiry = shown && hasExpiry && shown.duration && shown.expires_at && (
        <CustomStatusExpiry time={shown.expires_at} showPrefix withinBrackets />
    );
    return (
        <div className="row-with-button">
            <Row
                leading={
                    shown ? (
                        <span className="emoji">
                            <EmojiView emojiName={shown.emoji} />
                        </span>
                    ) : (
                        <OrvicIcon name="emoticon-happy-outline" />
                    )
                }
                title={shown ? shown.text : text('mobile.routes.custom_status')}
                description={
                    hasFailed ? (
                        <span role="alert" className="error">
                            {text('custom_status.failure_message')}
                        </span>
                    ) : (
                        expiry
                    )
                }
                onPress={() => {
                    letTypeAhead();
                    showModal('CustomStatus', {id: 'mobile.routes.custom_status'});
                }}
                testID="settings_sidebar.custom_status"
            />
            {shown && <CustomStatusClearButton onPress={clear} />}
        </div>
    );
}
