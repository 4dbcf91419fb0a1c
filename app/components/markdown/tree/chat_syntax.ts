import {EMOJI_CODE} from '@/model/emojis/emojis';
import type {MarkdownNode} from './nodes';

/**
 * Limits the length of names. Each "-" at the end of a name costs a lookup, and a message may have thousands of them.
 */
const NAME_LENGTH = '{0,99}';

/**
 * Mentions, channels, hashtags and emoji. A "/" before "#" or "~" belongs to a URL such as "example.org/#news". Chinese
 * and Japanese have no spaces before mentions and channels.
 */
const CHAT_SYNTAX = new RegExp(
    [
        `(?<![a-z0-9])@(?<mentionName>[a-z0-9][a-z0-9._-]${NAME_LENGTH})`,
        `(?<![a-z0-9~/])~(?<channelName>[a-z0-9][a-z0-9_-]${NAME_LENGTH})`,
        String.raw`(?<![\p{L}\p{M}\p{N}#/])#(?<hashtag>\p{L}(?:[\p{L}\p{M}\p{N}_.-]*[\p{L}\p{M}\p{N}])?)`,
        EMOJI_CODE,
    ].join('|'),
    'giu',
);

/**
 * Splits a text into nodes for mentions, channels, hashtags and emoji. In a link, which can't contain other links, only
 * emoji get a node. Hashtags below the minimum length stay text.
 */
export function splitText(text: string, minimumHashtagLength: number, isInLink: boolean): MarkdownNode[] {
    const nodes: MarkdownNode[] = [];
    let end = 0;
    for (const match of text.matchAll(CHAT_SYNTAX)) {
        const [literal] = match;
        const {mentionName, channelName, hashtag, emojiName} = match.groups ?? {};
        if (isInLink ? !emojiName : hashtag && hashtag.length < minimumHashtagLength) {
            continue;
        }
        nodes.push({type: 'text', literal: text.slice(end, match.index)});
        end = match.index + literal.length;
        if (mentionName) {
            nodes.push({type: 'atMention', mentionName});
        } else if (channelName) {
            nodes.push({type: 'channelLink', channelName});
        } else if (hashtag) {
            nodes.push({type: 'hashtag', hashtag});
        } else if (emojiName) {
            nodes.push({type: 'emoji', emojiName, literal});
        }
    }
    nodes.push({type: 'text', literal: text.slice(end)});
    return nodes;
}
