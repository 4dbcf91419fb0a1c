import type {MarkdownNode, NodeOf} from './nodes';

/**
 * Items keep the numbers that the user has written, which may be days: "15. November, 30. November". If all are 0 or 1, as
 * in bullet lists and in "1. a, 1. b", they count up from the list's start.
 */
function numberItems({start, children}: NodeOf<'list'>): void {
    const items = children.filter(child => child.type === 'item');
    if (items.every(({index}) => index <= 1)) {
        items.forEach((item, position) => {
            item.index = start + position;
        });
    }
}

/** Numbers the items of all lists in a tree, in place. */
export function addListItemIndices<T extends MarkdownNode>(tree: T): T {
    if (tree.type === 'list') {
        numberItems(tree);
    }
    tree.children?.forEach(addListItemIndices);
    return tree;
}
