import type {MarkdownNode, NodeOf} from './nodes';

/** Adds "(edited)" to the last paragraph or heading, or as a new paragraph if the message ends with another block. */
export function addEditedIndicator({children, ...document}: NodeOf<'document'>): NodeOf<'document'> {
    const last = children.at(-1);
    const indicator: MarkdownNode = {type: 'editedIndicator', isInParagraph: last?.type !== 'heading'};
    if (last?.type === 'heading' || last?.type === 'paragraph') {
        const marked = {...last, children: [...last.children, indicator]};
        return {...document, children: [...children.slice(0, -1), marked]};
    }
    return {...document, children: [...children, {type: 'paragraph', children: [indicator]}]};
}
