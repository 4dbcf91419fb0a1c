import react from '@vitejs/plugin-react';
import {defineConfig} from 'vitest/config';
import manifest from './package.json' with {type: 'json'};
import {bakeEmojis} from './vite/bake_emojis.ts';
import {bringTexts} from './vite/bring_texts.ts';
import {listFiles, SERVICE_WORKER} from './vite/list_files.ts';

/** What two users do side by side, in apps without a screen. */
const ROADS = ['test/conversation.test.ts', 'test/soak.test.ts'];

const inScreens = (...names: string[]) => new RegExp(`/app/screens/(${names.join('|')})/`);

/** Screens that are opened one after another come in one file. */
const screenGroups = [
    {name: 'sign_in', test: inScreens('forgot_password', 'login', 'login_options', 'mfa', 'select_server', 'sso')},
    {name: 'signed_in', test: inScreens('channel', 'main_sidebar', 'settings_sidebar')},
];

export default defineConfig({
    resolve: {tsconfigPaths: true},
    plugins: [bakeEmojis, bringTexts, react(), listFiles],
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
                codeSplitting: {groups: screenGroups, includeDependenciesRecursively: false},
                entryFileNames: ({name}) => (name === 'service_worker' ? SERVICE_WORKER : 'assets/[name]-[hash].js'),
            },
        },
    },
    test: {
        projects: [
            {
                extends: true,
                test: {name: 'unit', include: ['{app,platform,server}/**/*.test.{ts,tsx}']},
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
                    testTimeout: 60_000,
                    hookTimeout: 60_000,
                },
            },
        ],
    },
});
