import {resolve} from 'node:path';
import type {Plugin, Rolldown} from 'vite';
import {inProject} from './in_project.ts';

/** Returns the module and everything that it imports, directly or indirectly. */
function findImports(path: string, {getModuleInfo}: Rolldown.PluginContext): Set<string> {
    const found = new Set([resolve(path)]);
    // The loop also visits the modules that it adds.
    for (const id of found) {
        for (const imported of getModuleInfo(id)?.importedIds ?? []) {
            found.add(imported);
        }
    }
    return found;
}

let start = new Set<string>();
let share = new Set<string>();

export const findCommonModules: Plugin = {
    name: 'find-common-modules',
    apply: 'build',
    buildEnd() {
        start = findImports('app/init/launch.ts', this);
        share = findImports('share_extension/index.tsx', this);
    },
};

const ofSharePage = inProject('share_extension/');
const isCommon = (id: string) => share.has(id) && !ofSharePage.test(id);

/**
 * Chunks for the modules that the app and the share page share, so that the share page doesn't load the whole app. Modules
 * that the app needs only after signing in have a chunk of their own.
 */
export const commonChunks = [
    {name: 'common', test: (id: string) => isCommon(id) && start.has(id)},
    {name: 'common_signed_in', test: (id: string) => isCommon(id) && !start.has(id)},
];
