import {createHash} from 'node:crypto';
import {existsSync, readdirSync, readFileSync, rmSync, writeFileSync} from 'node:fs';
import {join} from 'node:path';
import type {Plugin} from 'vite';

const STAMP = '.inputs';

/** Files and folders that don't affect the build. */
const IGNORED = ['.ci', '.git', '.github', 'build', 'node_modules', 'server', 'test'];

const INSTALLED_PACKAGES = 'node_modules/.package-lock.json';

function listFiles(folder: string): string[] {
    return readdirSync(folder, {recursive: true, withFileTypes: true})
        .filter(entry => entry.isFile())
        .map(entry => join(entry.parentPath, entry.name));
}

function hashInputs(): string {
    const entries = readdirSync('.', {withFileTypes: true}).filter(({name}) => !IGNORED.includes(name));
    const files = entries.flatMap(entry => (entry.isDirectory() ? listFiles(entry.name) : entry.name));
    const {BUILD_NUMBER = '', NODE_ENV = 'production'} = process.env;
    const hash = createHash('sha256').update(JSON.stringify([process.version, BUILD_NUMBER, NODE_ENV]));
    for (const file of [...files, INSTALLED_PACKAGES].sort()) {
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
