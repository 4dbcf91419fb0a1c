import type {ClientCore} from './core';
import {path} from './path';
import {record} from './shape';

/** A timestamp in the URL prevents a cached response. */
const timestampQuery = (timestamp?: number) => (timestamp ? `?${timestamp}` : '');

/** The URLs of files and their previews, and the request for a public link to a file. `sendFile` uploads files. */
export const FilesMixin = (api: ClientCore) => ({
    getFileUrl: (fileId: string, timestamp?: number) =>
        api.getBaseRoute() + path`/files/${fileId}` + timestampQuery(timestamp),
    getFileThumbnailUrl: (fileId: string, timestamp?: number) =>
        api.getBaseRoute() + path`/files/${fileId}/thumbnail` + timestampQuery(timestamp),
    getFilePreviewUrl: (fileId: string, timestamp?: number) =>
        api.getBaseRoute() + path`/files/${fileId}/preview` + timestampQuery(timestamp),
    getFilePublicLink: (fileId: string) => api.get(record<{link: string}>(), path`/files/${fileId}/link`),
});
