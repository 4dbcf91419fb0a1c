import {getChannel} from '@/actions/channels/load_channel';
import {getUser} from '@/actions/users/profiles';
import {AppFieldTypes} from '@/model/apps/constants';
import type {AppFieldRecord, AppFormValue} from '@/model/apps/types';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getUser as getStoredUser} from '@/store/selectors/users/users';
import type {Thunk} from '@/store/store';
import type {ParsedCommand} from './parsed_command';

const getOptionValue = (value: AppFormValue | undefined): string =>
    value && typeof value === 'object' && 'value' in value ? value.value : '';

/**
 * A field's default as the text that a user would type for it. For a channel, it is the id, because the current team may
 * have another channel of that name.
 */
const getDefaultText =
    ({type, value}: AppFieldRecord): Thunk<Promise<string | undefined>> =>
    async (dispatch, getState) => {
        const id = getOptionValue(value);
        switch (type) {
            case AppFieldTypes.TEXT:
            case AppFieldTypes.BOOL:
                return String(value);
            case AppFieldTypes.USER:
                return (getStoredUser(getState(), id) ?? (await dispatch(getUser(id))).data)?.username;
            case AppFieldTypes.CHANNEL:
                return (getAllChannels(getState())[id] ?? (await dispatch(getChannel(id))).data)?.id;
            case AppFieldTypes.STATIC_SELECT:
            case AppFieldTypes.DYNAMIC_SELECT:
                return id;
            default:
                return undefined;
        }
    };

/** Adds the defaults of read-only fields, and of fields that the user left out, to the command's `values`. */
export const addDefaultAndReadOnlyValues =
    ({form, values}: ParsedCommand): Thunk<Promise<void>> =>
    async dispatch => {
        const fields = (form?.fields ?? []).filter(
            ({name, value, readonly}) => (value ?? '') !== '' && (readonly || !(name in values)),
        );
        const defaults = await Promise.all(fields.map(field => dispatch(getDefaultText(field))));
        fields.forEach(({name}, index) => {
            const text = defaults[index];
            if (text !== undefined) {
                values[name] = text;
            }
        });
    };
