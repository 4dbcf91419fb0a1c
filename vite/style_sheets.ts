import type {Plugin} from 'vite';
import {inProject} from './in_project.ts';

/** Rules in later layers override those in earlier ones, regardless of selectors and loading order. */
const LAYERS = '@layer base, kit, subject, screen;';

const layers: ReadonlyArray<readonly [sheets: RegExp, layer: string]> = [
    [inProject('app/styles/(tokens|base)[.]css$'), 'base'],
    [inProject('app/(styles|navigation)/.*[.]css$'), 'kit'],
    [inProject('(app/screens|share_extension)/.*[.]css$'), 'screen'],
    [inProject('app/.*[.]css$'), 'subject'],
];

const IMPORTED_MODULE = /\bimport (\w+) from (?='[^']+\.module\.css')/g;

/**
 * Puts each style sheet into its cascade layer, and fails the build if a module uses a class that its sheet doesn't
 * have.
 */
export const styleSheets: Plugin = {
    name: 'style-sheets',
    enforce: 'pre',
    transform: {
        filter: {id: inProject('(app|share_extension)/.*[.](css|tsx?)$')},
        handler(code, id) {
            const layer = layers.find(([sheets]) => sheets.test(id))?.[1];
            if (layer) {
                return {code: `${LAYERS}@layer ${layer} {${code}}`, map: null};
            }
            // As named exports, missing classes are detected, and class names are inlined.
            const rewritten = code.replace(IMPORTED_MODULE, 'import * as $1 from ');
            return rewritten === code ? undefined : {code: rewritten, map: null};
        },
    },
    onLog(_level, log) {
        if (log.code === 'IMPORT_IS_UNDEFINED' && log.message.includes('.module.css')) {
            this.error(log.message);
        }
    },
};
