import {weakMapMemoize} from 'reselect';
import type {MentionKey} from '@/model/users/types';
import {escapeRegex} from '@/utils/escape_regex';
import type {MarkdownNode, NodeOf} from './nodes';

/** Characters of languages without spaces between words. */
const CJK = /[\u3000-\u30ff\u3400-\u4dbf\u4e00-\u9faf\uac00-\ud7a3\uff00-\uff9f]/;

/**
 * Returns a pattern for a letter in upper and lower case. Only some keys ignore case, so the "i" flag can't be used.
 */
function matchBothCases(letter: string): string {
    const cases = [letter.toLowerCase(), letter.toUpperCase()].filter(({length}) => length === letter.length);
    return `(?:${cases.join('|')})`;
}

function getPattern(text: string, caseSensitive = false): string {
    const pattern = escapeRegex(text);
    return caseSensitive ? pattern : pattern.replace(/\p{L}/gu, matchBothCases);
}

/** Joins the patterns of all keys, so that a long text is searched only once. */
const joinPatterns = (patterns: string[]) => new RegExp(patterns.join('|') || '(?!)', 'g');

/** Matches the keys in a text. The pattern has a group for each key. */
const matchKeysInText = (keys: readonly MentionKey[]) =>
    joinPatterns(
        keys.map(({key, caseSensitive}) => {
            const pattern = `(${getPattern(key, caseSensitive)})`;
            return CJK.test(key) ? pattern : `\\b${pattern}_*\\b`;
        }),
    );

const matchKeysInAtMention = (keys: readonly MentionKey[]) =>
    joinPatterns(keys.map(({key, caseSensitive}) => `@${getPattern(key.replace('@', ''), caseSensitive)}\\.?\\b`));

const createTextNodes = (literal: string): MarkdownNode[] => (literal ? [{type: 'text', literal}] : []);

function highlightText(literal: string, words: RegExp): MarkdownNode[] {
    const nodes: MarkdownNode[] = [];
    let end = 0;
    for (const match of literal.matchAll(words)) {
        const key = match.slice(1).find(Boolean) ?? '';
        nodes.push(...createTextNodes(literal.slice(end, match.index)), {
            type: 'mentionHighlight',
            children: createTextNodes(key),
        });
        end = match.index + key.length;
    }
    return [...nodes, ...createTextNodes(literal.slice(end))];
}

/** Cached by the list of keys, which most messages share. */
const getPatterns = weakMapMemoize((mentionKeys: readonly MentionKey[]) => {
    const keys = mentionKeys.filter(({key}) => key.trim());
    return {words: matchKeysInText(keys), names: matchKeysInAtMention(keys)};
});

/** Marks the words and mentions that refer to the current user. */
export function highlightMentions(document: NodeOf<'document'>, mentionKeys: readonly MentionKey[]): typeof document {
    const {words, names} = getPatterns(mentionKeys);
    const highlight = (node: MarkdownNode): MarkdownNode[] => {
        if (node.type === 'text') {
            return highlightText(node.literal, words);
        }
        if (node.type === 'atMention' && `@${node.mentionName}`.search(names) >= 0) {
            return [{...node, isOwn: true}];
        }
        return [node.children ? {...node, children: node.children.flatMap(highlight)} : node];
    };
    return {...document, children: document.children.flatMap(highlight)};
}
