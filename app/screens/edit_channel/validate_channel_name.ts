import type {MessageId} from '@/i18n/messages';
import {ViewTypes} from '@/model/views';

const {MIN_CHANNELNAME_LENGTH: minLength, MAX_CHANNELNAME_LENGTH: maxLength} = ViewTypes;

interface NameError {
    id: MessageId;
    values?: Record<string, number>;
}

/** Returns the message for a channel name that is empty, too short or too long, or undefined for a valid one. */
export function validateChannelName(displayName: string): NameError | undefined {
    const {length} = displayName.trim();
    if (length === 0) {
        return {id: 'mobile.rename_channel.display_name_required'};
    }
    if (length > maxLength) {
        return {id: 'mobile.rename_channel.display_name_maxLength', values: {maxLength}};
    }
    return length < minLength ? {id: 'mobile.rename_channel.display_name_minLength', values: {minLength}} : undefined;
}
