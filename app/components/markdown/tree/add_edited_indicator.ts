import type {MarkdownNode, NodeOf} from './nodes';

/** Marks a message as edited: at the end of its last line, or below a block that is not one of text. */
export function addEditedIndicator({children, ...document}: NodeOf<'document'>): NodeOf<'document'> {
    const last = children.at(-1);
    const indicator: MarkdownNode = {type: 'editedIndicator', isInParagraph: last?.type !== 'heading'};
    if (last?.type === 'heading' || last?.type === 'paragraph') {
        const marked = {...last, children: [...last.children, indicator]};
        return {...document, children: [...children.slice(0, -1), marked]};
    }
    return {...document, children: [...children, {type: 'paragraph', children: [indicator]}]};
}
