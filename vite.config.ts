import {createHash} from 'node:crypto';
import {readdirSync, readFileSync, writeFileSync} from 'node:fs';
import {extname, join} from 'node:path';
import react from '@vitejs/plugin-react';
import type {Plugin} from 'vite';
import {defineConfig} from 'vitest/config';
import texts from './app/i18n/en.json' with {type: 'json'};
import manifest from './package.json' with {type: 'json'};

const SERVICE_WORKER = 'service_worker.js';

/** Tells the service worker what it keeps: all files, which are known only once they are written. */
const listFiles: Plugin = {
    name: 'list-files',
    apply: 'build',
    writeBundle({dir = ''}) {
        const files = readdirSync(dir, {recursive: true, encoding: 'utf8'})
            .filter(name => extname(name) && name !== SERVICE_WORKER)
            .sort();
        const hash = createHash('sha256');
        for (const file of files) {
            hash.update(readFileSync(join(dir, file)));
        }
        const paths = files.map(file => `/${file === 'index.html' ? '' : file}`);
        const worker = join(dir, SERVICE_WORKER);
        const code = readFileSync(worker, 'utf8')
            .replace('__BUILD__', JSON.stringify(hash.digest('hex').slice(0, 16)))
            .replace('__FILES__', JSON.stringify(paths));
        writeFileSync(worker, code);
    },
};

/** What two users do side by side, in apps without a screen. */
const ROADS = ['test/conversation.test.ts', 'test/soak.test.ts'];

/**
 * Gives each module the English texts that it names, so that a screen's texts come with the screen. An id that is put
 * together counts as named by its beginning.
 */
const bringTexts: Plugin = {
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

export default defineConfig({
    resolve: {tsconfigPaths: true},
    plugins: [bringTexts, react(), listFiles],
    publicDir: 'dist/assets',
    define: {
        __APP_VERSION__: JSON.stringify(manifest.version),
        __BUILD_NUMBER__: JSON.stringify(process.env.BUILD_NUMBER ?? '1'),
    },
    build: {
        outDir: 'build',
        emptyOutDir: true,
        rolldownOptions: {
            input: ['index.html', 'platform/service_worker.ts'],
            output: {
                // Browsers look for a new service worker where they found the last one.
                entryFileNames: ({name}) => (name === 'service_worker' ? SERVICE_WORKER : 'assets/[name]-[hash].js'),
            },
        },
    },
    test: {
        projects: [
            {
                extends: true,
                test: {name: 'unit', include: ['{app,platform,server,share_extension}/**/*.test.{ts,tsx}']},
            },
            {
                extends: true,
                test: {name: 'roads', include: ROADS, testTimeout: 60_000},
            },
            {
                extends: true,
                test: {
                    name: 'e2e',
                    include: ['test/**/*.test.ts'],
                    exclude: ROADS,
                    globalSetup: 'test/setup.ts',
                    testTimeout: 30_000,
                    hookTimeout: 60_000,
                },
            },
        ],
    },
});
