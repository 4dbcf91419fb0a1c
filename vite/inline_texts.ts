import type {Plugin} from 'vite';
import texts from '../app/i18n/en.json' with {type: 'json'};
import {inProject} from './in_project.ts';

/**
 * Inserts the English texts that a module uses into the module, so that texts load with their screen. For ids that are
 * composed, such as `about.${name}`, the module gets all texts that begin alike.
 */
export const inlineTexts: Plugin = {
    name: 'inline-texts',
    transform: {
        filter: {id: inProject('(app|share_extension)/.*[.]tsx?$')},
        handler(code) {
            const names = new Set(Array.from(code.matchAll(/['"`]([a-z][\w.]*)/g), ([, name = '']) => name));
            const prefixes = [...names].filter(name => name.includes('.'));
            const isUsed = (id: string) => names.has(id) || prefixes.some(prefix => id.startsWith(prefix));
            const used = Object.fromEntries(Object.entries(texts).filter(([id]) => isUsed(id)));
            const insertion = `\nimport {registerTexts} from '@/i18n/messages';\nregisterTexts(${JSON.stringify(used)});`;
            return Object.keys(used).length ? {code: code + insertion, map: null} : undefined;
        },
    },
};
