import type {CommandSuggestion} from '@/model/integrations';

/** Creates a suggestion. Texts that are left out are empty. */
export const createSuggestion = ({
    Complete = '',
    Suggestion = '',
    Hint = '',
    Description = '',
    IconData = '',
    ...rest
}: Partial<CommandSuggestion>): CommandSuggestion => ({Complete, Suggestion, Hint, Description, IconData, ...rest});
