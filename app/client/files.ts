import * as a from './answers';
import type {ClientCore} from './core';
import {path} from './path';

/** A timestamp in the URL prevents a cached response. */
const timestampQuery = (timestamp?: number) => (timestamp ? `?${timestamp}` : '');

export const files = (api: ClientCore) => ({
    getFileUrl: (fileId: string, timestamp?: number) =>
        api.getBaseRoute() + path`/files/${fileId}` + timestampQuery(timestamp),
    getFileThumbnailUrl: (fileId: string, timestamp?: number) =>
        api.getBaseRoute() + path`/files/${fileId}/thumbnail` + timestampQuery(timestamp),
    getFilePreviewUrl: (fileId: string, timestamp?: number) =>
        api.getBaseRoute() + path`/files/${fileId}/preview` + timestampQuery(timestamp),
    getFilePublicLink: (fileId: string) => api.get(a.record<{link: string}>(), path`/files/${fileId}/link`),
});
