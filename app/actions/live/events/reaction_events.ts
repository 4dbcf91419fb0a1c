import {getCustomEmojiForReaction} from '@/actions/emojis/custom_emojis';
import type {EventHandler} from './event_types';

/**
 * Stores the reaction. Asks the server for a custom emoji of that name, unless the store has it or knows that there is
 * none.
 */
export const handleReactionAddedEvent: EventHandler<'reaction_added'> = ({data: {reaction}}) => [
    {type: 'RECEIVED_REACTION', data: reaction},
    getCustomEmojiForReaction(reaction.emoji_name),
];

export const handleReactionRemovedEvent: EventHandler<'reaction_removed'> = ({data}) => [
    {type: 'REACTION_DELETED', data: data.reaction},
];

export const handleAddEmoji: EventHandler<'emoji_added'> = ({data}) => [
    {type: 'RECEIVED_CUSTOM_EMOJI', data: data.emoji},
];
