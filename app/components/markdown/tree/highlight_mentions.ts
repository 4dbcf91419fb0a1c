import {weakMapMemoize} from 'reselect';
import type {MentionKey} from '@/model/users/types';
import {escapeRegex} from '@/utils/escape_regex';
import type {MarkdownNode, NodeOf} from './nodes';

/** Written without spaces between the words. */
const CJK = /[\u3000-\u30ff\u3400-\u4dbf\u4e00-\u9faf\uac00-\ud7a3\uff00-\uff9f]/;

/** A letter as either of its forms, in a pattern that tells other letters apart. */
function inBothCases(letter: string): string {
    const forms = [letter.toLowerCase(), letter.toUpperCase()].filter(({length}) => length === letter.length);
    return `(?:${forms.join('|')})`;
}

function patternOf(text: string, caseSensitive = false): string {
    const pattern = escapeRegex(text);
    return caseSensitive ? pattern : pattern.replace(/\p{L}/gu, inBothCases);
}

/** One pattern for all keys: a long text is read once, however many there are. */
const anyOf = (patterns: string[]) => new RegExp(patterns.join('|') || '(?!)', 'g');

/** Each group is a key. */
const inText = (keys: readonly MentionKey[]) =>
    anyOf(
        keys.map(({key, caseSensitive}) => {
            const pattern = `(${patternOf(key, caseSensitive)})`;
            return CJK.test(key) ? pattern : `\\b${pattern}_*\\b`;
        }),
    );

const inAtMention = (keys: readonly MentionKey[]) =>
    anyOf(keys.map(({key, caseSensitive}) => `@${patternOf(key.replace('@', ''), caseSensitive)}\\.?\\b`));

const textNode = (literal: string): MarkdownNode[] => (literal ? [{type: 'text', literal}] : []);

function highlightText(literal: string, words: RegExp): MarkdownNode[] {
    const nodes: MarkdownNode[] = [];
    let end = 0;
    for (const match of literal.matchAll(words)) {
        const key = match.slice(1).find(Boolean) ?? '';
        nodes.push(...textNode(literal.slice(end, match.index)), {type: 'mentionHighlight', children: textNode(key)});
        end = match.index + key.length;
    }
    return [...nodes, ...textNode(literal.slice(end))];
}

/** All messages with the same words share one list of them. */
const patternsOf = weakMapMemoize((mentionKeys: readonly MentionKey[]) => {
    const keys = mentionKeys.filter(({key}) => key.trim());
    return {words: inText(keys), names: inAtMention(keys)};
});

/** Marks the words and the mentions that mean the user. */
export function highlightMentions(document: NodeOf<'document'>, mentionKeys: readonly MentionKey[]): typeof document {
    const {words, names} = patternsOf(mentionKeys);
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
