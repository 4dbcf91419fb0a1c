import * as a from './answers';
import type {ClientCore} from './core';
import {path} from './path';

/** A time makes an address that no cache knows. */
const stamp = (timestamp?: number) => (timestamp ? `?${timestamp}` : '');

export const files = (api: ClientCore) => ({
    getFileUrl: (fileId: string, timestamp?: number) => api.getBaseRoute() + path`/files/${fileId}` + stamp(timestamp),
    getFileThumbnailUrl: (fileId: string, timestamp?: number) =>
        api.getBaseRoute() + path`/files/${fileId}/thumbnail` + stamp(timestamp),
    getFilePreviewUrl: (fileId: string, timestamp?: number) =>
        api.getBaseRoute() + path`/files/${fileId}/preview` + stamp(timestamp),
    getFilePublicLink: (fileId: string) => api.get(a.record<{link: string}>(), path`/files/${fileId}/link`),
});
