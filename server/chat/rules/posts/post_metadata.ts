import type {PostEmbedRecord, PostImage, PostMetadata, PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import {withoutStored} from '../../db';
import {emojiNamesIn, firstLinkIn, picturesIn} from './message_text';

/** The one thing that a post shows below its message. */
function findEmbed({db}: Chat, {message, props}: PostRecord): PostEmbedRecord | undefined {
    if (Array.isArray(props.attachments) && props.attachments.length > 0) {
        return {type: 'message_attachment'};
    }
    const url = firstLinkIn(message);
    if (url === undefined) {
        return undefined;
    }
    const page = db.pages.get(url);
    return page ? {type: 'opengraph', url, data: page} : {type: db.images.has(url) ? 'image' : 'link', url};
}

/** Every text that an embed holds, addresses of pictures among them, however deep it lies. */
function textsIn(value: unknown): string[] {
    if (typeof value === 'string') {
        return [value];
    }
    return typeof value === 'object' && value !== null ? Object.values(value).flatMap(textsIn) : [];
}

/** What clients need beside a post to draw it at once, at its final size. */
export function metadataOf(chat: Chat, post: PostRecord): Required<PostMetadata> {
    const {db} = chat;
    const embed = findEmbed(chat, post);
    const reactions = db.reactions.get(post.id) ?? [];

    const attached = textsIn(post.props.attachments);
    const addresses = [...picturesIn(post.message), ...textsIn(embed), ...attached];
    const images: Record<string, PostImage> = {};
    for (const address of addresses) {
        const image = db.images.get(address);
        if (image) {
            images[address] = image;
        }
    }

    const emojiNames = new Set([
        ...[post.message, ...attached].flatMap(text => [...emojiNamesIn(text)]),
        ...reactions.map(reaction => reaction.emoji_name),
    ]);
    return {
        embeds: embed ? [embed] : [],
        images,
        emojis: [...db.emojis.values()].filter(emoji => emojiNames.has(emoji.name)).map(withoutStored),
        files: (post.file_ids ?? []).flatMap(id => {
            const file = db.files.get(id);
            return file ? [withoutStored(file)] : [];
        }),
        reactions,
    };
}
