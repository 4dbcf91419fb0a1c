import {memo} from 'react';
import {Markdown} from '@/components/markdown/markdown';

const NO_KEYS: never[] = [];

/**
 * A text that an app or integration wrote for a form. Mentions, channels and hashtags in it are plain text, and images
 * are left out.
 */
export const FormMarkdown = memo(({value}: {value: string}) => (
    <Markdown value={value} mentionKeys={NO_KEYS} disableHashtags disableAtMentions disableChannelLink disableGallery />
));
