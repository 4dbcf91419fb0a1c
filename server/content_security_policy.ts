import {createHash} from 'node:crypto';

/**
 * Allows scripts only from the app's own files. Messages show pictures and videos of any site, and plugins frame any
 * page.
 */
const POLICY: Record<string, string> = {
    'default-src': "'self'",
    'style-src': "'self'",
    'img-src': "'self' http: https: blob: data:",
    'media-src': "'self' http: https: blob: data:",
    'connect-src': "'self' https: wss: blob: data:",
    'frame-src': "'self' http: https: blob:",
    'object-src': "'none'",
    'base-uri': "'none'",
    'form-action': "'self'",
    'frame-ancestors': "'none'",
};

/** Returns the "Content-Security-Policy" for an HTML page. Allows its `<style>` elements, but no inline scripts. */
export function getContentSecurityPolicy(page = ''): string {
    const styles = Array.from(page.matchAll(/<style>(.*?)<\/style>/gs), ([, style = '']) => style);
    const hashes = styles.map(style => ` 'sha256-${createHash('sha256').update(style).digest('base64')}'`);
    return Object.entries({...POLICY, 'style-src': POLICY['style-src'] + hashes.join('')})
        .map(([name, sources]) => `${name} ${sources}`)
        .join('; ');
}
