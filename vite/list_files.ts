import {createHash} from 'node:crypto';
import {readdirSync, readFileSync, writeFileSync} from 'node:fs';
import {extname, join} from 'node:path';
import {normalizePath, type Plugin} from 'vite';
import {inProject} from './in_project.ts';

/** The file name of the service worker. It has no hash, because browsers look for a new version at the same URL. */
export const SERVICE_WORKER = 'service_worker.js';

/** The translations, of which a device needs only one, and the libraries for diagnostics, which most builds don't use. */
const OPTIONAL = inProject('(app/i18n/catalogs|platform/diagnostics)/');
const SOURCE_MAP = '.map';

/**
 * Inserts the list of built files and the build's hash into the service worker, which caches the files on installation.
 * Optional ones are missing. The browser loads them when they are needed.
 */
export const listFiles: Plugin = {
    name: 'list-files',
    apply: 'build',
    writeBundle({dir = ''}, bundle) {
        // The folder also has files of earlier builds.
        const {publicDir} = this.environment.config;
        const published = readdirSync(publicDir, {recursive: true, encoding: 'utf8'}).map(normalizePath);
        const files = [...Object.keys(bundle), ...published]
            .filter(name => extname(name) && extname(name) !== SOURCE_MAP && name !== SERVICE_WORKER)
            .sort();
        const hash = createHash('sha256');
        for (const file of files) {
            hash.update(readFileSync(join(dir, file)));
        }
        const isOptional = (file: string) => {
            const chunk = bundle[file];
            return chunk?.type === 'chunk' && OPTIONAL.test(chunk.facadeModuleId ?? '');
        };
        const paths = files.filter(file => !isOptional(file)).map(file => `/${file === 'index.html' ? '' : file}`);
        const worker = join(dir, SERVICE_WORKER);
        const code = readFileSync(worker, 'utf8')
            .replace('__BUILD__', JSON.stringify(hash.digest('hex').slice(0, 16)))
            .replace('__FILES__', JSON.stringify(paths));
        writeFileSync(worker, code);
    },
};
