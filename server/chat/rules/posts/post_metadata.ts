import type {PostEmbedRecord, PostImage, PostMetadata, PostRecord} from '@/model/posts/types';
import type {Chat} from '../../chat';
import {withoutStored} from '../../db';
import {findEmojiNames, findFirstLink, findPictureUrls} from './message_text';

/** Returns the embed that a post shows below its message: its attachments, or the preview of its first link. */
function findEmbed({db}: Chat, {message, props}: PostRecord): PostEmbedRecord | undefined {
    if (Array.isArray(props.attachments) && props.attachments.length > 0) {
        return {type: 'message_attachment'};
    }
    const url = findFirstLink(message);
    if (url === undefined) {
        return undefined;
    }
    const page = db.pages.get(url);
    return page ? {type: 'opengraph', url, data: page} : {type: db.images.has(url) ? 'image' : 'link', url};
}

/** Returns all texts in an embed, at any depth. They include the URLs of pictures. */
function collectTexts(value: unknown): string[] {
    if (typeof value === 'string') {
        return [value];
    }
    return typeof value === 'object' && value !== null ? Object.values(value).flatMap(collectTexts) : [];
}

/** Returns the data that clients need to draw a post in its final size without further requests. */
export function getPostMetadata(chat: Chat, post: PostRecord): Required<PostMetadata> {
    const {db} = chat;
    const embed = findEmbed(chat, post);
    const reactions = db.reactions.get(post.id) ?? [];

    const attachmentTexts = collectTexts(post.props.attachments);
    const urls = [...findPictureUrls(post.message), ...collectTexts(embed), ...attachmentTexts];
    const images: Record<string, PostImage> = {};
    for (const url of urls) {
        const image = db.images.get(url);
        if (image) {
            images[url] = image;
        }
    }

    const emojiNames = new Set([
        ...[post.message, ...attachmentTexts].flatMap(text => [...findEmojiNames(text)]),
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
