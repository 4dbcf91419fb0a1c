import type {MarkdownContainer, MarkdownNode, NodeOf} from './nodes';

/** What parted an image from the rest of its line goes with it. */
function withoutGap(node: MarkdownNode): MarkdownNode[] {
    if (node.type !== 'text') {
        return node.type === 'softBreak' ? [] : [node];
    }
    const literal = node.literal.replace(/^ /, '');
    return literal ? [{...node, literal}] : [];
}

/** An item that held nothing but an image still has its number. */
const isWorthDrawing = (part: MarkdownContainer) =>
    part.children.length > 0 || (part.type === 'item' && !part.continue);

/** The parts of a node with the images between them. One that holds no image comes back as it is. */
function split(node: MarkdownNode): MarkdownNode[] {
    if (!node.children || node.type === 'image' || node.type === 'table') {
        return [node];
    }
    const pieces = node.children.flatMap(split);
    if (!pieces.some(({type}) => type === 'image')) {
        return [node];
    }
    const linkDestination = node.type === 'link' ? node.href : undefined;
    const found: MarkdownNode[] = [];
    let part: MarkdownContainer = {...node, children: []};
    const endPart = () => found.push(...(isWorthDrawing(part) ? [part] : []));
    for (const piece of pieces) {
        if (piece.type === 'image') {
            endPart();
            found.push(linkDestination ? {...piece, linkDestination} : piece);
            part = {...node, continue: true, children: []};
        } else {
            part.children.push(...(part.continue && !part.children.length ? withoutGap(piece) : [piece]));
        }
    }
    endPart();
    return found;
}

/** Makes each image a block of its own. Those in tables stay there. */
export const pullOutImages = (document: NodeOf<'document'>): NodeOf<'document'> => ({
    ...document,
    children: document.children.flatMap(split),
});
