/// <reference types="vitest/config" />

import {defineConfig} from 'vite';
import manifest from './package.json' with {type: 'json'};
import {compressFiles} from './vite/compress_files.ts';
import {inProject} from './vite/in_project.ts';
import {inlineEmojis} from './vite/inline_emojis.ts';
import {inlineTexts} from './vite/inline_texts.ts';
import {storeInputHash} from './vite/input_hash.ts';
import {keepOldFiles} from './vite/keep_old_files.ts';
import {listFiles, SERVICE_WORKER} from './vite/list_files.ts';
import {preloadChunks} from './vite/preload_chunks.ts';
import {styleSheets} from './vite/style_sheets.ts';

/**
 * Tests that need a process of their own: they change its time zone, measure its processor time, or replace modules or the
 * device's storage.
 */
const ISOLATED_TESTS = [
    'app/actions/server/device.test.ts',
    'app/actions/session/credentials_store.test.ts',
    'app/i18n/device_zone.test.ts',
    'app/store/persistence/sync_local_data.test.ts',
    'platform/{file_cache,service_worker,storage}.test.ts',
    'server/hostile_peers.test.ts',
];

/** Tests whether several apps without screens have the same data as the server. They need no browser. */
const SYNC_TESTS = ['test/conversation.test.ts', 'test/soak.test.ts'];

/** For tests that run once the others are done. A browser keeps two processors busy. */
const BESIDE_BROWSERS = {maxWorkers: '60%', sequence: {groupOrder: 1}};

const inScreens = (...names: string[]) => inProject(`app/screens/(${names.join('|')})/`);

/**
 * The script files, by the moment that needs them: one file loads faster than many small ones. A module that several groups
 * import goes into the first of these.
 */
const groups = [
    {name: 'first', test: /\/(first_requests|start_color)\.ts$|vite\/preload-helper\.js$/},
    {name: 'start', test: inProject('app/init/launch[.]ts$')},
    {name: 'sign_in', test: inScreens('forgot_password', 'login', 'login_options', 'mfa', 'select_server', 'sso')},
    {name: 'share_page', test: inProject('share_extension/open_share_page[.]tsx$')},
    {name: 'signed_in', test: inScreens('channel', 'main_sidebar', 'settings_sidebar')},
].map((group, index, all) => ({...group, priority: all.length - index}));

export default defineConfig({
    resolve: {tsconfigPaths: true},
    plugins: [
        inlineEmojis,
        inlineTexts,
        styleSheets,
        preloadChunks(['start', 'sign_in']),
        listFiles,
        keepOldFiles,
        compressFiles,
        storeInputHash,
    ],
    publicDir: 'dist/assets',
    css: {modules: {localsConvention: 'camelCaseOnly'}},
    define: {
        __APP_VERSION__: JSON.stringify(manifest.version),
        __BUILD_NUMBER__: JSON.stringify(process.env.BUILD_NUMBER ?? '1'),
    },
    build: {
        outDir: 'build',
        // `keepOldFiles` deletes files that are no longer needed.
        emptyOutDir: false,
        // Safari doesn't lay out elements that are added while a style sheet loads. Lists would measure their rows as empty.
        cssCodeSplit: false,
        // For reading crash reports. The host doesn't serve the maps.
        sourcemap: 'hidden',
        // The polyfill would be a file of its own, which delays the first start.
        modulePreload: {polyfill: false},
        rolldownOptions: {
            // Packages mark code for servers with directives that mean nothing here. `npm start` prints all
            // warnings, and its users can't act on timings.
            checks: {moduleLevelDirective: false, bundlerTimings: false},
            input: ['index.html', 'share.html', 'platform/service_worker.ts'],
            output: {
                codeSplitting: {groups},
                entryFileNames: ({name}) => (name === 'service_worker' ? SERVICE_WORKER : 'assets/[name]-[hash].js'),
            },
        },
    },
    test: {
        expect: {poll: {timeout: 25_000}},
        // Each step has a timeout of its own, so these only end tests that hang.
        testTimeout: 300_000,
        hookTimeout: 60_000,
        projects: [
            {
                extends: true,
                test: {
                    name: 'unit',
                    include: ['{app,platform,server,share_extension}/**/*.test.{ts,tsx}'],
                    exclude: ISOLATED_TESTS,
                    // Faster than processes, which exchange every module as a message.
                    pool: 'threads',
                    // Most of the time would go into loading the same modules again.
                    isolate: false,
                    setupFiles: 'test/support/restore_globals.ts',
                },
            },
            {
                extends: true,
                // Alone, these few tests would leave most processors idle.
                test: {name: 'unit-isolated', include: ISOLATED_TESTS, ...BESIDE_BROWSERS},
            },
            {
                extends: true,
                test: {name: 'sync', include: SYNC_TESTS},
            },
            {
                extends: true,
                test: {name: 'browsers', include: ['test/browsers/*.test.ts']},
            },
            {
                extends: true,
                test: {
                    name: 'e2e',
                    include: ['test/*.test.ts'],
                    exclude: SYNC_TESTS,
                    globalSetup: 'test/setup.ts',
                    isolate: false,
                    ...BESIDE_BROWSERS,
                },
            },
        ],
    },
});
