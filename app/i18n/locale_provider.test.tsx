/*
 * Renders a counted text under several locales and expects the English singular from each, even
 * for "constructor", a name that plain objects inherit.
 */
import {renderToStaticMarkup} from 'react-dom/server';
import {expect, it} from 'vitest';
import {IntlText} from '@/components/text/intl_text';
import {LocaleProvider} from './locale_provider';

it.each(['en', 'ja', 'de_DE', 'constructor'])(
    'a locale without texts, such as "%s", counts as English does',
    locale => {
        const text = <IntlText id="threads.replies" values={{count: 1}} />;
        expect(renderToStaticMarkup(<LocaleProvider locale={locale}>{text}</LocaleProvider>)).toContain('1 reply<');
    },
);
