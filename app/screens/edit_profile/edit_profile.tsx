/*
 * Lets the current user edit their profile fields and picture and sends both with one press.
 * EditProfile takes a snapshot of the user on opening, keeps the typed fields and the pending
 * picture beside it, and derives the changes on each render; these decide whether the save button
 * in the top bar is enabled. A press comes back by the button's id, sends the changes and closes
 * the screen on success. After a failure the form returns with the error, tied to the refused
 * field if the error names one.
 */
import {useEffect, useId, useState} from 'react';
import {updateMe} from '@/actions/users/own_profile';
import {TextSetting} from '@/components/form/text_setting';
import {ErrorText} from '@/components/kit/fields/error_text';
import {LoadingSpinner} from '@/components/kit/states/loading_spinner';
import {useSubmission} from '@/hooks/use_submission';
import {useText} from '@/i18n/use_text';
import {serverErrorId} from '@/model/server_error';
import type {UserRecord} from '@/model/users/types';
import {dismissModal, popTopScreen, setButtons} from '@/navigation/helpers';
import {useComponentId, useTopBarButtons} from '@/navigation/screen_context';
import type {ScreenProps} from '@/navigation/screens';
import {useDispatch, useSelector} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import {getCurrentUser} from '@/store/selectors/current';
import {getChanges, mapValues} from '@/utils/records';
import styles from './edit_profile.module.css';
import {EditablePicture} from './editable_picture';
import {
    getLockReason,
    isFieldLocked,
    PROFILE_FIELDS,
    PROFILE_RULES,
    type ProfileField,
    readFields,
} from './profile_fields';
import {usePictureChange} from './use_picture_change';

interface ProfileFieldsProps {
    user: UserRecord;
    values: Record<ProfileField, string>;
    /** The field that the server has refused, if any, and the id of the error message. */
    refused: {field?: ProfileField; errorId: string};
    onChange: (field: string, value: string) => void;
}

function ProfileFields({user, values, refused, onChange}: ProfileFieldsProps) {
    const text = useText();
    const config = useSelector(getConfig);
    const provider = user.auth_service ?? '';
    return PROFILE_FIELDS.map(field => {
        const {label, autoComplete, isOptional, maxLength} = PROFILE_RULES[field];
        const isLocked = isFieldLocked(field, provider, config);
        // False for an editable field, and undefined for a locked one without a message, so no
        // help text is passed in either case. With the provider "openid", for example, the email
        // is locked but EMAIL_LOCK_REASONS has no entry for it.
        const lockReason = isLocked && getLockReason(field, provider);
        return (
            <TextSetting
                key={field}
                id={field}
                label={text(label)}
                autoComplete={autoComplete}
                value={values[field]}
                optional={isOptional}
                maxLength={maxLength}
                disabled={isLocked}
                helpText={lockReason && text(lockReason, {email: user.email})}
                errorId={refused.field === field ? refused.errorId : undefined}
                onChange={onChange}
                testID={`edit_profile.text_setting.${field}`}
            />
        );
    });
}

/** Shows the button that saves the profile. */
function emitCanUpdateAccount(componentId: string, label: string, enabled: boolean): void {
    // The handler in EditProfile compares this id, so both must change together.
    const button = {id: 'update-profile', text: label, testID: 'edit_profile.save.button', enabled};
    setButtons(componentId, {rightButtons: [button]});
}

/**
 * Edits the profile fields and the picture of the current user. `profile_fields.ts` has the fields, and the rules that
 * make some of them read-only.
 */
export function EditProfile({commandType}: ScreenProps['EditProfile']) {
    const text = useText();
    const dispatch = useDispatch();
    const componentId = useComponentId();
    // The user as of when the screen was opened, so that an update from the server does not replace the input.
    const current = useSelector(getCurrentUser);
    const [user] = useState(current);
    // Computed on each render, but from the same snapshot, so it stays the baseline that the input
    // is compared with. Values missing from the user count as empty strings.
    const saved = user && readFields(user);
    const [fields, setFields] = useState(saved);
    const picture = usePictureChange();
    const {isSending, error, submit} = useSubmission();
    const [refusedField, setRefusedField] = useState<ProfileField>();
    const errorId = useId();

    // Only these are sent, as the other fields may have changed on another device since.
    const changes = getChanges(fields ?? {}, saved ?? {});
    const canUpdate = picture.hasChanged || Object.keys(changes).length > 0;
    const label = text('mobile.account.settings.save');
    const enabled = canUpdate && !isSending;
    // Depends on two strings and a boolean, so the button is set again only when one of them
    // changes, not on every keystroke.
    useEffect(() => emitCanUpdateAccount(componentId, label, enabled), [componentId, label, enabled]);

    const close = () => (commandType === 'Push' ? popTopScreen(componentId) : dismissModal({componentId}));
    const send = async (userId: string) => {
        // Phone keyboards add a space after a word that they have suggested.
        const patch = mapValues<string | undefined>(changes, value => value?.trim());
        // Neither request waits for the other, so one can succeed while the other fails. Both
        // calls are made even if only one part has changed: the patch may be empty, and
        // picture.save returns without a request when no picture change is pending.
        const [profileResult, pictureResult] = await Promise.all([dispatch(updateMe(patch)), picture.save(userId)]);
        const refusal = serverErrorId(profileResult.error);
        // Looks for a field's name within the error's id; the first match in the order of
        // PROFILE_FIELDS wins. Without a match no field is marked, which also clears the mark of
        // an earlier attempt.
        setRefusedField(PROFILE_FIELDS.find(field => refusal.includes(field)));
        return {error: profileResult.error ?? pictureResult.error};
    };
    const save = async () => {
        // A falsy result leaves the screen open, with the input still in state for another
        // attempt.
        if (user && (await submit(() => send(user.id)))) {
            close();
        }
    };
    // Must come before the early returns below, as hooks have to run in the same order on each
    // render.
    useTopBarButtons(id => {
        if (id === 'update-profile') {
            save();
        } else if (id === 'close-settings') {
            close();
        }
    });
    if (!user || !fields) {
        return null;
    }
    // Replaces the form while sending, so the input can't change under the request. The values
    // survive this, as they are held in this component and not in the text fields.
    if (isSending) {
        return <LoadingSpinner />;
    }
    const updateField = (field: string, value: string) => {
        setFields({...fields, [field]: value});
        if (field === refusedField) {
            setRefusedField(undefined);
        }
    };
    return (
        <main className="page" data-testid="edit_profile.screen">
            <form
                className={styles.form}
                onSubmit={event => event.preventDefault()}
                data-testid="edit_profile.scroll_view"
            >
                <ErrorText id={errorId} error={error} testID="edit_profile.error.text" />
                <EditablePicture user={user} picture={picture} />
                <ProfileFields
                    user={user}
                    values={fields}
                    refused={{field: refusedField, errorId}}
                    onChange={updateField}
                />
            </form>
        </main>
    );
}
