import {createHash} from 'node:crypto';
import {existsSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync} from 'node:fs';
import {join} from 'node:path';
import type {Plugin} from 'vite';

const STAMP = '.inputs';

/** The files and folders that affect the build. */
const INPUTS = [
    'app',
    'dist/assets',
    'index.html',
    // The versions of the installed packages.
    'node_modules/.package-lock.json',
    'package.json',
    'platform',
    'share.html',
    'share_extension',
    'tsconfig.json',
    'vite',
    'vite.config.ts',
];

function listFiles(input: string): string[] {
    if (!statSync(input, {throwIfNoEntry: false})?.isDirectory()) {
        return [input];
    }
    return readdirSync(input, {recursive: true, withFileTypes: true})
        .filter(entry => entry.isFile())
        .map(entry => join(entry.parentPath, entry.name));
}

function hashInputs(): string {
    const {BUILD_NUMBER = '', NODE_ENV = 'production'} = process.env;
    const hash = createHash('sha256').update(JSON.stringify([process.version, BUILD_NUMBER, NODE_ENV]));
    for (const file of INPUTS.flatMap(listFiles).sort()) {
        hash.update(`\n${file}\n`).update(existsSync(file) ? readFileSync(file) : '');
    }
    return hash.digest('hex');
}

/** Whether the last build was made from the current sources, packages and settings. */
export function isBuildCurrent(): boolean {
    const stamp = join('build', STAMP);
    return existsSync(stamp) && readFileSync(stamp, 'utf8') === hashInputs();
}

let inputHash = '';

/**
 * Stores a hash of the build's inputs for `isBuildCurrent`. It is computed at the start, so later changes need another
 * build. The old hash is deleted first. Otherwise, after a build that was killed, the previous sources would match it.
 */
export const storeInputHash: Plugin = {
    name: 'stamp-build',
    apply: 'build',
    buildStart() {
        inputHash = hashInputs();
    },
    renderStart: {
        order: 'pre',
        handler: ({dir = ''}) => rmSync(join(dir, STAMP), {force: true}),
    },
    writeBundle: {
        order: 'post',
        handler: ({dir = ''}) => writeFileSync(join(dir, STAMP), inputHash),
    },
};
