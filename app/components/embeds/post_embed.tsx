import type {ComponentType} from 'react';
import {isYoutubeLink} from '@/model/media_links';
import type {PostEmbedRecord, PostRecord} from '@/model/posts/types';
import {EmbeddedBindingList} from './embedded_binding_list';
import {ImageLinkEmbed} from './image_link_embed';
import {LinkPreview} from './link_preview';
import {MessageAttachmentList} from './message_attachment_list';
import {VideoLinkEmbed} from './video_link_embed';

export interface EmbedProps {
    post: PostRecord;
    /** The URL of the embed. Empty for attachments and app cards. */
    link: string;
}

const EMBEDS: Partial<Record<string, ComponentType<EmbedProps>>> = {
    image: ImageLinkEmbed,
    opengraph: LinkPreview,
    video: VideoLinkEmbed,
    message_attachment: MessageAttachmentList,
    app_bindings: EmbeddedBindingList,
};

const getEmbedType = ({type, url = ''}: PostEmbedRecord) =>
    type === 'opengraph' && isYoutubeLink(url) ? 'video' : type;

/** The preview, attachments or app cards below the text of a post. Only the first embed in the metadata is shown. */
export function PostEmbed({post}: {post: PostRecord}) {
    const [embed = {type: 'app_bindings'} as PostEmbedRecord] = post.metadata?.embeds ?? [];
    const Embed = EMBEDS[getEmbedType(embed)];
    return Embed && <Embed post={post} link={embed.url ?? ''} />;
}
