import {weakMapMemoize} from 'reselect';
import type {MentionKey} from '@/model/users/types';
import {escapeRegex} from '@/utils/escape_regex';
import type {MarkdownNode, NodeOf} from './nodes';

/** Characters of languages without spaces between words. */
export const CJK = /[\u3000-\u318f\u3400-\u4dbf\u4e00-\u9faf\uac00-\ud7a3\uff00-\uff9f]/;

/**
 * Characters of languages with spaces between words. "\b" knows only the letters from A to Z, and so doesn't find the end
 * of "José". "\p{L}" would take much longer to prepare.
 */
const LETTER = String.raw`[\w\u00c0-\u024f\u0370-\u0dff\u1e00-\u1fff]`;

/** Turkish has an "i" with and one without a dot, in both cases. They count as the same letter. */
const FORMS_OF_I = 'iIİı';

/**
 * Returns a pattern for a letter in upper and lower case. Only some keys ignore case, so the "i" flag can't be used.
 */
function matchBothCases(letter: string): string {
    if (FORMS_OF_I.includes(letter)) {
        return `[${FORMS_OF_I}]`;
    }
    const cases = [letter.toLowerCase(), letter.toUpperCase()].filter(({length}) => length === letter.length);
    return `(?:${cases.join('|')})`;
}

function getPattern(text: string, caseSensitive = false): string {
    const pattern = escapeRegex(text);
    return caseSensitive ? pattern : pattern.replace(/\p{L}/gu, matchBothCases);
}

/** Joins the patterns of all keys, so that a long text is searched only once. */
const joinPatterns = (patterns: string[]) => new RegExp(patterns.join('|') || '(?!)');

/** Matches the keys in a text. The pattern has a group for each key. */
const matchKeysInText = (keys: readonly MentionKey[]) =>
    joinPatterns(
        keys.map(({key, caseSensitive}) => {
            const pattern = `(${getPattern(key, caseSensitive)})`;
            return CJK.test(key) ? pattern : `(?<!${LETTER})${pattern}_*(?!${LETTER})`;
        }),
    );

const matchKeysInAtMention = (keys: readonly MentionKey[]) =>
    joinPatterns(keys.map(({key, caseSensitive}) => `@${getPattern(key.replace('@', ''), caseSensitive)}\\.?\\b`));

/** Cached by the list of keys, which most messages share. */
const getPatterns = weakMapMemoize((mentionKeys: readonly MentionKey[]) => {
    const keys = mentionKeys.filter(({key}) => key.trim());
    return {keys, words: matchKeysInText(keys), names: matchKeysInAtMention(keys)};
});

/** Finds the first word in a text that mentions the current user. The index is -1 if there is none. */
export function getFirstMention(
    text: string,
    mentionKeys: readonly MentionKey[],
): {index: number; mention?: MentionKey} {
    const {keys, words} = getPatterns(mentionKeys);
    const match = words.exec(text);
    return match ? {index: match.index, mention: keys[match.slice(1).findIndex(Boolean)]} : {index: -1};
}

const createTextNodes = (literal: string): MarkdownNode[] => (literal ? [{type: 'text', literal}] : []);

/** Wraps a part of a text in a node of another type. Returns the nodes that replace the text. */
export const highlightTextNode = (
    {literal}: NodeOf<'text'>,
    start: number,
    end: number,
    type: 'mentionHighlight' | 'emph' | 'strong' | 'del',
): MarkdownNode[] => [
    ...createTextNodes(literal.slice(0, start)),
    {type, children: createTextNodes(literal.slice(start, end))},
    ...createTextNodes(literal.slice(end)),
];

function highlightText(text: NodeOf<'text'>, mentionKeys: readonly MentionKey[]): MarkdownNode[] {
    const nodes: MarkdownNode[] = [text];
    let last: MarkdownNode | undefined = text;
    while (last?.type === 'text') {
        const {index, mention} = getFirstMention(last.literal, mentionKeys);
        if (!mention) {
            break;
        }
        nodes.splice(-1, 1, ...highlightTextNode(last, index, index + mention.key.length, 'mentionHighlight'));
        last = nodes.at(-1);
    }
    return nodes;
}

/**
 * Returns a copy of a document that marks what refers to the current user: words are put into `mentionHighlight` nodes,
 * and "@" mentions get `isOwn`.
 */
export function highlightMentions(document: NodeOf<'document'>, mentionKeys: readonly MentionKey[]): typeof document {
    const {names} = getPatterns(mentionKeys);
    const highlight = (node: MarkdownNode): MarkdownNode[] => {
        if (node.type === 'text') {
            return highlightText(node, mentionKeys);
        }
        if (node.type === 'atMention' && `@${node.mentionName}`.search(names) >= 0) {
            return [{...node, isOwn: true}];
        }
        return [node.children ? {...node, children: node.children.flatMap(highlight)} : node];
    };
    return {...document, children: document.children.flatMap(highlight)};
}
