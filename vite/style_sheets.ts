import type {Plugin} from 'vite';

/** Later layers win over earlier ones, whatever the selectors and whichever sheet loads first. */
const LAYERS = '@layer base, kit, subject, screen;';

const layers: ReadonlyArray<readonly [sheets: RegExp, layer: string]> = [
    [/\/app\/styles\/(tokens|base)\.css$/, 'base'],
    [/\/app\/(styles|navigation)\/.*\.css$/, 'kit'],
    [/\/(app\/screens|share_extension)\/.*\.css$/, 'screen'],
    [/\/app\/.*\.css$/, 'subject'],
];

const IMPORTED_MODULE = /\bimport (\w+) from (?='[^']+\.module\.css')/g;

/** Puts each style sheet into its layer, and fails the build where a class is used that its sheet lacks. */
export const styleSheets: Plugin = {
    name: 'style-sheets',
    enforce: 'pre',
    transform: {
        filter: {id: /\/(app|share_extension)\/.*\.(css|tsx?)$/},
        handler(code, id) {
            const layer = layers.find(([sheets]) => sheets.test(id))?.[1];
            if (layer) {
                return `${LAYERS}@layer ${layer} {${code}}`;
            }
            // Each class is an export of its own: the build knows them all, and puts their names in place.
            const named = code.replace(IMPORTED_MODULE, 'import * as $1 from ');
            return named === code ? undefined : {code: named, map: null};
        },
    },
    onLog(_level, log) {
        if (log.code === 'IMPORT_IS_UNDEFINED' && log.message.includes('.module.css')) {
            this.error(log.message);
        }
    },
};
