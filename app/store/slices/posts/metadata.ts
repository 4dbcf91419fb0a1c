import type {PostEmbedRecord, PostRecord} from '@/model/posts/types';

/** Whether an embed has the data of a link preview. False after `removeUnneededMetadata`. */
export const isLinkPreview = (embed: PostEmbedRecord): boolean => embed.type === 'opengraph' && Boolean(embed.data);

function withoutData(embed: PostEmbedRecord): PostEmbedRecord {
    const {data, ...rest} = embed;
    return isLinkPreview(embed) ? rest : embed;
}

/** Removes the metadata that other slices store: emoji, files, reactions and the data of link previews. */
export function removeUnneededMetadata(post: PostRecord): PostRecord {
    if (!post.metadata) {
        return post;
    }
    const {emojis, files, reactions, ...metadata} = post.metadata;
    if (metadata.embeds?.some(isLinkPreview)) {
        return {...post, metadata: {...metadata, embeds: metadata.embeds.map(withoutData)}};
    }
    return emojis || files || reactions ? {...post, metadata} : post;
}
