import {useMemo} from 'react';
import {readAttachments} from '@/model/posts/attachments';
import {MessageAttachment} from './message_attachment';
import type {EmbedProps} from './post_embed';

/** The attachments that an integration adds to a post. */
export function MessageAttachmentList({post}: EmbedProps) {
    const records = post.props?.attachments;
    const attachments = useMemo(() => readAttachments(records), [records]);
    return attachments.map((attachment, index) => (
        <MessageAttachment
            // biome-ignore lint/suspicious/noArrayIndexKey: attachments have no unique id.
            key={`att_${index}`}
            attachment={attachment}
            metadata={post.metadata}
            postId={post.id}
        />
    ));
}
