import type {CommandSuggestion} from '@/model/integrations';
import type {AppStore} from '@/store/store';
import {type CommandPlace, getCommandBindings} from './command_place';
import {type ComposedCall, composeCallFromCommand} from './compose_call';
import {createSuggestion} from './create_suggestion';
import {getSuggestions} from './suggestions';
import {getCommandWord, startsWith} from './words';

/**
 * Recognises and completes the slash commands of apps, and turns them into app calls. `ParsedCommand` does the parsing.
 */
export class AppCommandParser {
    constructor(
        private readonly store: Pick<AppStore, 'dispatch' | 'getState'>,
        private place: CommandPlace,
    ) {}

    setChannelContext(channelId: string, teamId = '', rootId = ''): void {
        this.place = {channelId, teamId, rootId};
    }

    private getBindings() {
        return getCommandBindings(this.store.getState(), this.place).filter(({label}) => label);
    }

    /** Whether the text starts with the command of an app and a space. */
    isAppCommand(text: string): boolean {
        return this.getBindings().some(binding => startsWith(text, `/${getCommandWord(binding)} `));
    }

    /** Suggests the commands that start with the text. `getSuggestions` also completes their arguments. */
    getSuggestionsBase(text: string): CommandSuggestion[] {
        return this.getBindings()
            .filter(binding => startsWith(`/${getCommandWord(binding)}`, text))
            .map(binding =>
                createSuggestion({
                    Complete: getCommandWord(binding),
                    Suggestion: `/${getCommandWord(binding)}`,
                    Description: binding.description,
                    Hint: binding.hint,
                    IconData: binding.icon,
                }),
            );
    }

    getSuggestions(text: string): Promise<CommandSuggestion[]> {
        return this.store.dispatch(getSuggestions(text, this.place));
    }

    composeCallFromCommand(text: string): Promise<ComposedCall> {
        return this.store.dispatch(composeCallFromCommand(text, this.place));
    }
}
