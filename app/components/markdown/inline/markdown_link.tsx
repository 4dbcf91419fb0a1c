import type {ReactNode} from 'react';
import {TextLink} from './text_link';
import type {Links} from './use_links';

interface Props {
    href: string;
    links: Links;
    children: ReactNode;
}

/** A link in a text, with the handlers of `useLinks`. A long press offers to copy the URL. */
export const MarkdownLink = ({href, links, children}: Props) => (
    <TextLink href={href} onPress={() => links.open(href)} onLongPress={() => links.offerCopy(href)}>
        {children}
    </TextLink>
);
