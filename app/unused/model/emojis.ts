import type {CustomEmojiRecord} from '@/model/emojis/types';

export const isCustomEmoji = (emoji: object): emoji is CustomEmojiRecord => 'id' in emoji;
