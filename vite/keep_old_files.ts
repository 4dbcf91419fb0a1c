import {existsSync, readdirSync, readFileSync, rmSync, writeFileSync} from 'node:fs';
import {join} from 'node:path';
import type {Plugin} from 'vite';

/** The number of builds whose files stay in the folder "assets". */
const KEPT_BUILDS = 5;

/** Has a line for each of these builds, the newest first, with the names of its files. */
const BUILDS = '.builds';

/**
 * Keeps the files of the last few builds in the folder "assets", and deletes older ones. Pages that are open during an
 * upgrade still load them.
 */
export const keepOldFiles: Plugin = {
    name: 'keep-old-files',
    apply: 'build',
    writeBundle({dir = ''}, bundle) {
        const folder = join(dir, 'assets');
        const present = readdirSync(folder);
        const list = join(dir, BUILDS);
        // Earlier versions of the build didn't write the list.
        const previous = existsSync(list) ? readFileSync(list, 'utf8').split('\n') : [present.join(' ')];
        const current = Object.keys(bundle).map(name => name.replace('assets/', ''));
        const builds = [...new Set([current.sort().join(' '), ...previous])].slice(0, KEPT_BUILDS);
        writeFileSync(list, builds.join('\n'));
        const kept = new Set(builds.flatMap(names => names.split(' ')));
        for (const name of present.filter(file => !kept.has(file.replace(/\.(br|gz)$/, '')))) {
            rmSync(join(folder, name));
        }
    },
};
