import type {TextValues} from '@/i18n/format_message';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {type MarkdownProps, RenderedMarkdown} from './rendered_markdown';

interface Props extends Pick<MarkdownProps, 'baseTextStyle' | 'onPostPress'> {
    id: MessageId;
    values?: TextValues;
}

/** A translated text with markdown, rendered inline. Hashtags and channel names in it are not links. */
export function FormattedMarkdownText({id, values, ...props}: Props) {
    const text = useText();
    return <RenderedMarkdown {...props} value={text(id, values)} isInline disableHashtags disableChannelLink />;
}
