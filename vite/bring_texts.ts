import type {Plugin} from 'vite';
import texts from '../app/i18n/en.json' with {type: 'json'};

/**
 * Gives each module the English texts that it names, so that a screen's texts come with the screen. An id that is put
 * together counts as named by its beginning.
 */
export const bringTexts: Plugin = {
    name: 'bring-texts',
    transform: {
        filter: {id: {include: /\/(app|share_extension)\/.*\.tsx?$/, exclude: /node_modules/}},
        handler(code) {
            const names = new Set(Array.from(code.matchAll(/['"`]([a-z][\w.]*)/g), ([, name = '']) => name));
            const beginnings = [...names].filter(name => name.includes('.'));
            const isNamed = (id: string) => names.has(id) || beginnings.some(beginning => id.startsWith(beginning));
            const named = Object.fromEntries(Object.entries(texts).filter(([id]) => isNamed(id)));
            const addition = `\nimport {bring} from '@/i18n/messages';\nbring(${JSON.stringify(named)});`;
            return Object.keys(named).length ? {code: code + addition, map: null} : undefined;
        },
    },
};
