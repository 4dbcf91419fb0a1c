import {setCustomStatus, unsetCustomStatus} from '@/actions/users/custom_status';
import {CustomStatusDuration, type CustomStatusDurationValue} from '@/model/users/custom_status';
import {calculateExpiryTime, getDuration, getNextHalfHour, toUtcText} from '@/model/users/custom_status_expiry';
import type {UserCustomStatus} from '@/model/users/types';
import {getCurrentUser} from '@/store/selectors/current';
import {getCurrentLocale} from '@/store/selectors/settings/i18n';
import {getCurrentUserTimezone} from '@/store/selectors/settings/timezone';
import {isCustomStatusExpirySupported} from '@/store/selectors/users/custom_status';
import type {Thunk} from '@/store/store';
import {getCurrentMomentForTimezone} from '@/utils/time';

const {DATE_AND_TIME, DONT_CLEAR, TODAY} = CustomStatusDuration;

/** The emoji of a status that has a text only. */
export const DEFAULT_EMOJI = 'speech_balloon';

/** A custom status while the user edits it. */
export interface StatusDraft {
    emoji: string;
    text: string;
    duration: CustomStatusDurationValue;
    /** Only used with the duration `DATE_AND_TIME`. */
    expires_at: string;
}

/** Returns the current status for editing, or a blank one that ends today. */
export function createDraft(current: UserCustomStatus | undefined, zone: string | undefined): StatusDraft {
    const duration = current ? getDuration(current) : TODAY;
    const nextHalfHour = toUtcText(getNextHalfHour(getCurrentMomentForTimezone(zone)));
    return {
        emoji: current?.emoji ?? '',
        text: current?.text ?? '',
        duration,
        expires_at: (duration === DATE_AND_TIME && current?.expires_at) || nextHalfHour,
    };
}

export const isBlank = ({emoji, text}: StatusDraft): boolean => !emoji && !text;

const isUnchanged = (draft: StatusDraft, current: UserCustomStatus | undefined): boolean =>
    current !== undefined &&
    current.emoji === draft.emoji &&
    current.text === draft.text &&
    getDuration(current) === draft.duration &&
    (draft.duration !== DATE_AND_TIME || current.expires_at === draft.expires_at);

/** Removes the status without waiting for the server. The server keeps an expired status until it is removed. */
const removeStatus =
    (): Thunk =>
    (dispatch, getState, {events}) => {
        if (getCurrentUser(getState())?.props?.customStatus) {
            dispatch(unsetCustomStatus()).then(({error}) => error && events.emit('set_custom_status', error));
        }
    };

/**
 * Sets the custom status if it differs from `current`, and resolves to false if that fails. A blank draft removes the
 * status without waiting for the server. The event `set_custom_status` has the error, or none after the status was set.
 */
export const saveStatus =
    (draft: StatusDraft, current: UserCustomStatus | undefined): Thunk<Promise<boolean>> =>
    async (dispatch, getState, {events}) => {
        const state = getState();
        if (isBlank(draft)) {
            dispatch(removeStatus());
            return true;
        }
        if (isUnchanged(draft, current)) {
            return true;
        }
        const {emoji, text, duration, expires_at} = draft;
        const canExpire = isCustomStatusExpirySupported(state);
        const expiryTime = () =>
            calculateExpiryTime(duration, expires_at, getCurrentUserTimezone(state), getCurrentLocale(state));
        const status = {
            emoji: emoji || DEFAULT_EMOJI,
            text: text.trim(),
            duration: canExpire ? duration : DONT_CLEAR,
            expires_at: canExpire ? expiryTime() : '',
        };
        const {error} = await dispatch(setCustomStatus(status));
        events.emit('set_custom_status', error);
        return !error;
    };
