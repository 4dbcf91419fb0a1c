import {createHash} from 'node:crypto';
import {existsSync, readdirSync, readFileSync, writeFileSync} from 'node:fs';
import {join} from 'node:path';
import type {Plugin} from 'vite';

const STAMP = '.inputs';

/** Folders that no build reads. Whatever else there is may change what comes out. */
const OTHERS = ['.ci', '.git', '.github', 'build', 'node_modules', 'server', 'test'];

const INSTALLED_PACKAGES = 'node_modules/.package-lock.json';

function filesIn(folder: string): string[] {
    return readdirSync(folder, {recursive: true, withFileTypes: true})
        .filter(entry => entry.isFile())
        .map(entry => join(entry.parentPath, entry.name));
}

function hashInputs(): string {
    const entries = readdirSync('.', {withFileTypes: true}).filter(({name}) => !OTHERS.includes(name));
    const files = entries.flatMap(entry => (entry.isDirectory() ? filesIn(entry.name) : entry.name));
    const {BUILD_NUMBER = '', NODE_ENV = 'production'} = process.env;
    const hash = createHash('sha256').update(JSON.stringify([process.version, BUILD_NUMBER, NODE_ENV]));
    for (const file of [...files, INSTALLED_PACKAGES].sort()) {
        hash.update(`\n${file}\n`).update(existsSync(file) ? readFileSync(file) : '');
    }
    return hash.digest('hex');
}

/** Whether the app as it was last built is the one that a build would make now. */
export function isBuilt(folder = 'build'): boolean {
    const stamp = join(folder, STAMP);
    return existsSync(stamp) && readFileSync(stamp, 'utf8') === hashInputs();
}

let inputs = '';

/** Notes what a build was made of. What changes while it runs belongs to the next one. */
export const stampBuild: Plugin = {
    name: 'stamp-build',
    apply: 'build',
    buildStart() {
        inputs = hashInputs();
    },
    writeBundle: {
        order: 'post',
        handler: ({dir = ''}) => writeFileSync(join(dir, STAMP), inputs),
    },
};
