/*
 * Reads the source files as text and checks their imports against the table of layers and against
 * package.json. File paths and import paths are both brought into the form "app/part/file", so
 * that the part can be read from either.
 */
import {readdirSync, readFileSync} from 'node:fs';
import {dirname, join, normalize} from 'node:path/posix';
import {expect, test} from 'vitest';
import manifest from '../package.json';

/** The parts of the app. Each may import from its own row and from those below it. */
const LAYERS = [
    ['unused'],
    ['index'],
    ['init'],
    ['screens'],
    ['navigation', 'components', 'hooks', 'alerts'],
    ['actions', 'apps', 'calls'],
    ['store', 'client'],
    ['analytics'],
    ['model', 'i18n', 'styles', 'config', 'performance_markers', 'runtime_state'],
    ['utils'],
];

/** This file may import from all parts, because it imports only types. */
const SERVICES = 'services';

/**
 * A smaller index is a higher layer. A part that the table lacks gets -1, so its own imports would
 * pass unchecked; the second test guards against that.
 */
const layerOf = (part: string) => LAYERS.findIndex(parts => parts.includes(part));
/**
 * Takes the second step of the path: "app/i18n/locales.ts" gives "i18n", and "app/index.tsx" gives
 * "index".
 */
const partOf = (file: string) => file.split('/')[1]?.replace(/\.tsx?$/, '') ?? '';

const sourcesIn = (folder: string) =>
    readdirSync(folder, {recursive: true, encoding: 'utf8'})
        .filter(name => /\.tsx?$/.test(name) && !/\.(?:test|d)\.tsx?$/.test(name))
        .map(name => join(folder, name.replaceAll('\\', '/')));

/**
 * The excluded characters keep a match within one statement, while line breaks are allowed, so
 * imports over several lines are found.
 */
const STATIC_IMPORT = /^(?:(?:import|export)\s[^;'=]*\sfrom|import) '([^']+)'/gm;
const SIDE_EFFECT_IMPORT = /^import '([^']+)'/gm;

/** Finds the static imports of a file. Calls of `import()`, which load screens on demand, are allowed everywhere. */
function importsOf(file: string, pattern = STATIC_IMPORT): string[] {
    const statements = readFileSync(file, 'utf8').matchAll(pattern);
    // "./locales" in app/i18n becomes "app/i18n/locales", and "@/utils/days" becomes
    // "app/utils/days". Package names stay as they are.
    return Array.from(statements, ([, from = '']) =>
        from.startsWith('.') ? normalize(join(dirname(file), from)) : from.replace(/^@\//, 'app/'),
    );
}

test('parts of the app import only from those below them', () => {
    // Imports within one layer pass, since only a smaller index is a fault. Imports from or to the
    // services are left out.
    const faults = sourcesIn('app').flatMap(file =>
        importsOf(file)
            .filter(from => from.startsWith('app/') && ![partOf(file), partOf(from)].includes(SERVICES))
            .filter(from => layerOf(partOf(from)) < layerOf(partOf(file)))
            .map(from => `${file} must not import ${from}, because "${partOf(from)}" is above "${partOf(file)}".`),
    );
    expect(faults.join('\n')).toBe('');
});

test('every part of the app has its place in the table', () => {
    const parts = new Set(sourcesIn('app').map(partOf));
    expect([...parts].filter(part => layerOf(part) < 0)).toEqual([SERVICES]);
});

test('the platform imports nothing from the app', () => {
    const faults = sourcesIn('platform').filter(file => importsOf(file).some(from => from.startsWith('app/')));
    expect(faults).toEqual([]);
});

test('package.json lists each file that is imported only for its side effects, or the build drops it', () => {
    const files = ['app', 'platform', 'share_extension'].flatMap(sourcesIn);
    // Style sheets are covered by the pattern "*.css". The other paths must stand in package.json
    // in the order in which they are found here, as the comparison includes the order.
    const imported = files.flatMap(file => importsOf(file, SIDE_EFFECT_IMPORT)).filter(path => !path.endsWith('.css'));
    expect(manifest.sideEffects).toEqual(['*.css', ...imported.map(path => `${path}.ts`)]);
});
