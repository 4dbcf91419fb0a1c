import type {MarkdownNode} from './nodes';

const valuesIn = (field: unknown): unknown[] =>
    typeof field === 'object' && field !== null ? Object.values(field).flatMap(valuesIn) : [field];

/**
 * A tree as one line, for tests: what a node holds stands in brackets after its kind, texts stand for themselves. A "+"
 * marks what goes on after an image, and whom a mention means if that is the user.
 */
export function outline(node: MarkdownNode): string {
    if (node.type === 'text') {
        return node.literal;
    }
    const {type, children = [], ...fields} = node;
    const own = valuesIn(fields).filter(value => typeof value === 'string' || typeof value === 'number');
    const inside = [...own, children.map(outline).join('')].filter(part => part !== '').join(' ');
    return `${type}${'continue' in node || 'isOwn' in node ? '+' : ''}(${inside})`;
}
