import type {ReactNode} from 'react';
import {TextLink} from './text_link';
import type {Links} from './use_links';

interface Props {
    href: string;
    links: Links;
    children: ReactNode;
}

export const MarkdownLink = ({href, links, children}: Props) => (
    <TextLink href={href} onPress={() => links.open(href)} onLongPress={() => links.offerCopy(href)}>
        {children}
    </TextLink>
);
