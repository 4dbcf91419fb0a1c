import type {MarkdownNode} from '@/components/markdown/tree/nodes';

const getValues = (field: unknown): unknown[] =>
    typeof field === 'object' && field !== null ? Object.values(field).flatMap(getValues) : [field];

/**
 * Formats a tree on one line for tests: `link(/b text)` is a link to "/b". A "+" after the type marks a node that
 * continues after an image, or a mention of the current user.
 */
export function outline(node: MarkdownNode): string {
    if (node.type === 'text') {
        return node.literal;
    }
    const {type, children = [], ...fields} = node;
    const values = getValues(fields).filter(value => typeof value === 'string' || typeof value === 'number');
    const content = [...values, children.map(outline).join('')].filter(part => part !== '').join(' ');
    return `${type}${'continue' in node || 'isOwn' in node ? '+' : ''}(${content})`;
}
