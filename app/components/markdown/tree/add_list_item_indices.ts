import type {MarkdownNode} from './nodes';

/** Numbers the items of all lists in a tree, in place. A list counts up from its own start. */
export function addListItemIndices<T extends MarkdownNode>(tree: T): T {
    tree.children?.forEach((child, position) => {
        if (tree.type === 'list' && child.type === 'item') {
            child.index = tree.start + position;
        }
        addListItemIndices(child);
    });
    return tree;
}
