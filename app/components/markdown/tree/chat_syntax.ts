import type {MarkdownNode} from './nodes';

/** No name is longer. Whose it is takes a look-up for each "-" at its end, and a message may hold thousands of them. */
const NAME_END = '{0,99}';

/** What else a text holds. An address such as "example.org/#news" has neither a hashtag nor a channel in it. */
const CHAT = new RegExp(
    [
        String.raw`(?<![\p{L}\p{N}])@(?<mentionName>[a-z0-9][a-z0-9._-]${NAME_END})`,
        String.raw`(?<![\p{L}\p{N}~/])~(?<channelName>[a-z0-9][a-z0-9_-]${NAME_END})`,
        String.raw`(?<![\p{L}\p{N}#/])#(?<hashtag>\p{L}(?:[\p{L}\p{N}_.-]*[\p{L}\p{N}])?)`,
        ':(?<emojiName>[a-z0-9_+-]+):',
    ].join('|'),
    'giu',
);

/** Finds the mentions, channels, hashtags and emoji of a text. In a link, only emoji: all of it leads to one place. */
export function splitText(text: string, minimumHashtagLength: number, isInLink: boolean): MarkdownNode[] {
    const nodes: MarkdownNode[] = [];
    let end = 0;
    for (const match of text.matchAll(CHAT)) {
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
