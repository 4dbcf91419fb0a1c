import type {ComponentType} from 'react';
import {isYoutubeLink} from '@/model/links';
import type {PostEmbedRecord, PostRecord} from '@/model/posts/types';
import {EmbeddedBindingList} from './embedded_binding_list';
import {ImageLinkEmbed} from './image_link_embed';
import {LinkPreview} from './link_preview';
import {MessageAttachmentList} from './message_attachment_list';
import {VideoLinkEmbed} from './video_link_embed';

export interface EmbedProps {
    post: PostRecord;
    /** Where the embed's link leads. */
    link: string;
}

const EMBEDS: Partial<Record<string, ComponentType<EmbedProps>>> = {
    image: ImageLinkEmbed,
    opengraph: LinkPreview,
    video: VideoLinkEmbed,
    message_attachment: MessageAttachmentList,
    app_bindings: EmbeddedBindingList,
};

const kindOf = ({type, url = ''}: PostEmbedRecord) => (type === 'opengraph' && isYoutubeLink(url) ? 'video' : type);

/** What belongs to a post beside its words: a preview, attachments, an app's cards. The server names the first of them. */
export function PostEmbed({post}: {post: PostRecord}) {
    const [embed = {type: 'app_bindings'} as PostEmbedRecord] = post.metadata?.embeds ?? [];
    const Embed = EMBEDS[kindOf(embed)];
    return Embed && <Embed post={post} link={embed.url ?? ''} />;
}
