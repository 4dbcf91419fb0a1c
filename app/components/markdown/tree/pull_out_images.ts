import type {MarkdownContainer, MarkdownNode, NodeOf} from './nodes';

/** Removes the space or line break between an image and the text after it. */
function removeLeadingSpace(node: MarkdownNode): MarkdownNode[] {
    if (node.type !== 'text') {
        return node.type === 'softBreak' ? [] : [node];
    }
    const literal = node.literal.replace(/^ /, '');
    return literal ? [{...node, literal}] : [];
}

/** An empty list item is kept for its number, unless it continues after an image. */
const isVisible = (part: MarkdownContainer) => part.children.length > 0 || (part.type === 'item' && !part.continue);

/** Splits a node at its images. A node without images is returned unchanged. */
function splitAtImages(node: MarkdownNode): MarkdownNode[] {
    if (!node.children || node.type === 'image' || node.type === 'table') {
        return [node];
    }
    const pieces = node.children.flatMap(splitAtImages);
    if (!pieces.some(({type}) => type === 'image')) {
        return [node];
    }
    const linkDestination = node.type === 'link' ? node.href : undefined;
    const result: MarkdownNode[] = [];
    let part: MarkdownContainer = {...node, children: []};
    const endPart = () => result.push(...(isVisible(part) ? [part] : []));
    for (const piece of pieces) {
        if (piece.type === 'image') {
            endPart();
            result.push(linkDestination ? {...piece, linkDestination} : piece);
            // A quote that starts with an image has its quotation mark at the first text.
            const isContinued = node.type !== 'blockQuote' || result.some(({type}) => type === 'blockQuote');
            part = {...node, ...(isContinued && {continue: true}), children: []};
        } else {
            part.children.push(...(part.continue && !part.children.length ? removeLeadingSpace(piece) : [piece]));
        }
    }
    endPart();
    return result;
}

/**
 * Moves each image out of its paragraph, quote or list, so that it can use the full width. Tables keep their images.
 */
export const pullOutImages = (document: NodeOf<'document'>): NodeOf<'document'> => ({
    ...document,
    children: document.children.flatMap(splitAtImages),
});
