import {useMemo} from 'react';
import {readAttachments} from '@/model/posts/attachments';
import {MessageAttachment} from './message_attachment';
import type {EmbedProps} from './post_embed';

/** The cards that an integration adds to its message. */
export function MessageAttachmentList({post}: EmbedProps) {
    const sent = post.props?.attachments;
    const attachments = useMemo(() => readAttachments(sent), [sent]);
    return attachments.map((attachment, index) => (
        <MessageAttachment
            // biome-ignore lint/suspicious/noArrayIndexKey: cards have no names that tell them apart.
            key={`att_${index}`}
            attachment={attachment}
            metadata={post.metadata}
            postId={post.id}
        />
    ));
}
