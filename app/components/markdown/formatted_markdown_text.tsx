import type {TextValues} from '@/i18n/format_message';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {type MarkdownProps, RenderedMarkdown} from './rendered_markdown';

interface Props extends Pick<MarkdownProps, 'baseTextStyle' | 'onPostPress'> {
    id: MessageId;
    values?: TextValues;
}

/** A text of the catalogs that has markdown in it, as a part of a line. */
export function FormattedMarkdownText({id, values, ...look}: Props) {
    const text = useText();
    return <RenderedMarkdown {...look} value={text(id, values)} isInline disableHashtags disableChannelLink />;
}
