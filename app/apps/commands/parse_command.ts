import {getFormatText} from '@/store/selectors/settings/format_text';
import type {Thunk} from '@/store/store';
import {getForm} from './command_forms';
import {type CommandPlace, getCommandBindings} from './command_place';
import {ParsedCommand} from './parsed_command';

/**
 * Parses a command line with the bindings and forms of the place where it is typed. A faulty line ends in the state
 * `Error`. With `autocomplete`, the line can be unfinished.
 */
export const parseCommand =
    (text: string, place: CommandPlace, autocomplete = false): Thunk<Promise<ParsedCommand>> =>
    async (dispatch, getState) => {
        const formsCache = {
            getForm: (...[location, binding]: Parameters<ParsedCommand['formsCache']['getForm']>) =>
                dispatch(getForm(location, binding, place)),
        };
        const parsed = new ParsedCommand(text, formsCache, getFormatText(getState()));
        await parsed.matchBinding(getCommandBindings(getState(), place), autocomplete);
        return parsed.parseForm(autocomplete);
    };
