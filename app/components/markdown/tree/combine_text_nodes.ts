import type {MarkdownNode} from './nodes';

/** Merges adjacent text nodes of a tree in place. The parser starts a new one at each special character. */
export function combineTextNodes<T extends MarkdownNode>(tree: T): T {
    const children = tree.children?.splice(0) ?? [];
    for (const child of children) {
        const last = tree.children?.at(-1);
        if (child.type === 'text' && last?.type === 'text') {
            last.literal += child.literal;
        } else {
            tree.children?.push(combineTextNodes(child));
        }
    }
    return tree;
}
