import {useMemo} from 'react';
import {useSelector} from '@/store/react';
import {getAutolinkedUrlSchemes} from '@/store/selectors/config';
import {parse} from './tree/parse';
import {toPlainText} from './tree/to_plain_text';

/** The words of a text with markdown. The element around them says how they look, and where they are cut. */
export function PlainTextMarkdown({value}: {value: string}) {
    const autolinkedUrlSchemes = useSelector(getAutolinkedUrlSchemes);
    return useMemo(
        () => toPlainText(parse(value, {autolinkedUrlSchemes, minimumHashtagLength: 1})),
        [value, autolinkedUrlSchemes],
    );
}
