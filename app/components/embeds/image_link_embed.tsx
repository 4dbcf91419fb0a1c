/*
 * Shows the image a link leads to, preferring a stored expansion over the link itself, and
 * requests the link's target while no image address is known.
 */
import {getRedirectLocation} from '@/actions/links/expand_link';
import {LinkedImage} from '@/components/images/linked_image';
import {useBackgroundLoad} from '@/hooks/use_load';
import {isImageLink} from '@/model/media_links';
import {useSelector} from '@/store/react';
import {getExpandedLink} from '@/store/selectors/posts/posts';
import type {EmbedProps} from './post_embed';

/** The image behind a link. Shortened URLs are expanded first. */
export function ImageLinkEmbed({post, link}: EmbedProps) {
    const expanded = useSelector(state => getExpandedLink(state, link));
    const uri = expanded ?? (isImageLink(link) ? link : undefined);
    // Stops asking once `uri` is set; until then `LinkedImage` gets an undefined `uri`.
    useBackgroundLoad(uri ? undefined : {key: `target of ${link}`, run: getRedirectLocation(link)});
    return <LinkedImage key={uri} uri={uri} metadata={post.metadata?.images?.[link]} postId={post.id} />;
}
