/*
 * Gathers link previews from responses for a single URL and from the embeds of received posts,
 * which are folded into the map one by one. It has to read the received posts themselves, because
 * the copies that `handlePosts` stores have lost the embed data.
 */
import type {LinkMetadata, PostRecord} from '@/model/posts/types';
import type {PostsState} from '@/store/state';
import {immutableMap} from '@/utils/immutable_map';
import {sameContent} from '@/utils/records';
import {slice} from '../../slice';
import {onReceivedPosts} from './handlers';
import {isLinkPreview} from './metadata';

type Links = PostsState['openGraph'];

function storePreviews(links: Links, {id, metadata}: PostRecord): Links {
    const previews = metadata?.embeds?.filter(isLinkPreview).map(({url = '', data}) => [url, data]);
    if (!previews?.length) {
        return links;
    }
    const stored = links.get(id);
    // Previews from earlier copies stay: a stored one for URL A and a received one for URL B leave
    // both.
    const next: Record<string, LinkMetadata> = {...stored, ...Object.fromEntries(previews)};
    return sameContent(stored, next) ? links : links.set(id, next);
}

/** Link previews by post id and URL. Those that were requested without a post are stored under their URL. */
export const openGraph = slice<Links>(immutableMap(), {
    RECEIVED_OPEN_GRAPH_METADATA: (links, {url, data}) => links.set(url, data),
    ...onReceivedPosts((links, posts) => posts.reduce(storePreviews, links)),
});
