import {useMemo} from 'react';
import {useSelector} from '@/store/react';
import {getAutolinkedUrlSchemes} from '@/store/selectors/config';
import {RIGHT_TO_LEFT} from '@/utils/right_to_left';
import {isolatePhoneNumbers} from './inline/phone_numbers';
import {parse} from './tree/parse';
import {toPreview} from './tree/to_plain_text';

/**
 * A text without its markdown, for previews on one line. Emoji, images, lists, quotes, tables and code blocks are left
 * out, unless there is nothing else. The parent element styles and truncates the text.
 */
export function PlainTextMarkdown({value}: {value: string}) {
    const autolinkedUrlSchemes = useSelector(getAutolinkedUrlSchemes);
    return useMemo(() => {
        const text = toPreview(parse(value, {autolinkedUrlSchemes, minimumHashtagLength: 1}));
        return RIGHT_TO_LEFT.test(text) ? isolatePhoneNumbers(text) : text;
    }, [value, autolinkedUrlSchemes]);
}
