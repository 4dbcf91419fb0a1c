import type {CommandSuggestion} from '@/model/integrations';
import type {AppStore} from '@/store/store';
import {type CommandPlace, getCommandBindings} from './command_place';
import {type ComposedCall, composeCallFromCommand} from './compose_call';
import {getSuggestions} from './suggest';
import {row} from './suggestion_rows';
import {beginsWith, wordOf} from './words';

/** What the composer needs to know of the slash commands that apps offer where the user writes. */
export class AppCommandParser {
    constructor(
        private readonly store: Pick<AppStore, 'dispatch' | 'getState'>,
        private readonly place: CommandPlace,
    ) {}

    private getBindings() {
        return getCommandBindings(this.store.getState(), this.place).filter(({label}) => label);
    }

    isAppCommand(text: string): boolean {
        return this.getBindings().some(binding => beginsWith(text, `/${wordOf(binding)} `));
    }

    /** The commands that begin with what was typed, as long as that is one word. */
    getSuggestionsBase(text: string): CommandSuggestion[] {
        return this.getBindings()
            .filter(binding => beginsWith(`/${wordOf(binding)}`, text))
            .map(binding =>
                row({
                    Complete: wordOf(binding),
                    Suggestion: `/${wordOf(binding)}`,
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
