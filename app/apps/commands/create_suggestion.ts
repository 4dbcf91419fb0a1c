import type {CommandSuggestion} from '@/model/integrations';

/** Fills in the texts that a suggestion doesn't have. */
export const createSuggestion = ({
    Complete = '',
    Suggestion = '',
    Hint = '',
    Description = '',
    IconData = '',
    ...rest
}: Partial<CommandSuggestion>): CommandSuggestion => ({Complete, Suggestion, Hint, Description, IconData, ...rest});
