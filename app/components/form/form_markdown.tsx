import {memo} from 'react';
import {Markdown} from '@/components/markdown/markdown';

const NO_KEYS: never[] = [];

/** What a form's owner wrote about it. It mentions nobody, and leads to no channel. */
export const FormMarkdown = memo(({value}: {value: string}) => (
    <Markdown value={value} mentionKeys={NO_KEYS} disableHashtags disableAtMentions disableChannelLink disableGallery />
));
