import type {HtmlTagDescriptor, Plugin} from 'vite';

const link = (rel: string, file: string): HtmlTagDescriptor => ({
    tag: 'link',
    attrs: {rel, crossorigin: true, href: `/${file}`},
    injectTo: 'head',
});

/**
 * Adds links for the chunks with these names, and for their style sheets, to the app's page. Without the links, the
 * browser would find them one after another.
 */
export const preloadChunks = (names: string[]): Plugin => ({
    name: 'preload-first',
    apply: 'build',
    transformIndexHtml: {
        order: 'post',
        handler(_, {path, bundle = {}}) {
            if (path !== '/index.html') {
                return [];
            }
            const chunks = Object.values(bundle).filter(file => file.type === 'chunk' && names.includes(file.name));
            const styles = new Set(chunks.flatMap(chunk => [...(chunk.viteMetadata?.importedCss ?? [])]));
            return [
                ...chunks.map(({fileName}) => link('modulepreload', fileName)),
                ...Array.from(styles, file => link('stylesheet', file)),
            ];
        },
    },
});
