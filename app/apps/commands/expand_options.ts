import {getChannelByName} from '@/actions/channels/load_channel';
import {getUserByUsername} from '@/actions/users/profiles';
import {AppFieldTypes} from '@/model/apps/constants';
import type {AppFieldRecord, AppFormValue, AppSelectOption} from '@/model/apps/types';
import {getAllChannels} from '@/store/selectors/channels/channels';
import {getFormatText} from '@/store/selectors/settings/format_text';
import {getUserByUsername as getStoredUserByUsername} from '@/store/selectors/users/users';
import type {Thunk} from '@/store/store';
import type {ParsedCommand} from './parsed_command';

const findUser =
    (typed: string): Thunk<Promise<AppSelectOption | undefined>> =>
    async (dispatch, getState) => {
        const username = typed.replace(/^@/, '');
        const user =
            getStoredUserByUsername(getState(), username) ?? (await dispatch(getUserByUsername(username))).data;
        return user && {label: user.username, value: user.id};
    };

/** Finds a channel of a team by its name or, for the default of a field, any channel by its id. */
const findChannel =
    (typed: string, teamId: string): Thunk<Promise<AppSelectOption | undefined>> =>
    async (dispatch, getState) => {
        const name = typed.replace(/^~/, '');
        const stored = Object.values(getAllChannels(getState())).find(
            channel => channel.id === name || (channel.name === name && channel.team_id === teamId),
        );
        const channel = stored ?? (await dispatch(getChannelByName(teamId, name))).data;
        return channel && {label: channel.display_name, value: channel.id};
    };

/** Looks up the option, user or channel for a typed text. Undefined if there is none. */
const resolveValue =
    ({type, options}: AppFieldRecord, typed: string, teamId: string): Thunk<Promise<AppFormValue | undefined>> =>
    async dispatch => {
        switch (type) {
            case AppFieldTypes.DYNAMIC_SELECT:
                return {label: '', value: typed};
            case AppFieldTypes.STATIC_SELECT:
                return options?.find(({value}) => value === typed);
            case AppFieldTypes.USER:
                return dispatch(findUser(typed));
            case AppFieldTypes.CHANNEL:
                return dispatch(findChannel(typed, teamId));
            default:
                return typed;
        }
    };

type Expanded = {values: Record<string, AppFormValue>; errorMessage?: undefined} | {errorMessage: string};

/**
 * Replaces typed texts by the values that apps expect: options, users and channels become select options. Returns an
 * error message if one is unknown. Options that only the app knows are not checked.
 */
export const expandOptions =
    ({form, values}: ParsedCommand, teamId: string): Thunk<Promise<Expanded>> =>
    async (dispatch, getState) => {
        const fields = (form?.fields ?? []).filter(({name}) => values[name]);
        const found = await Promise.all(
            fields.map(field => dispatch(resolveValue(field, values[field.name] ?? '', teamId))),
        );
        const expanded: Record<string, AppFormValue> = {...values};
        const text = getFormatText(getState());
        const errors: string[] = [];
        fields.forEach(({type, name}, index) => {
            const value = found[index];
            if (value !== undefined) {
                expanded[name] = value;
            } else {
                const kind = type === AppFieldTypes.USER || type === AppFieldTypes.CHANNEL ? type : 'option';
                errors.push(text(`apps.error.command.unknown_${kind}`, {fieldName: name, option: values[name]}));
            }
        });
        return errors.length ? {errorMessage: errors.join('\n')} : {values: expanded};
    };
