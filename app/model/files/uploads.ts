import type {ClientConfig} from '@/model/server';
import {getExtension, lookupMimeType} from '@/utils/mime_types';
import {isMinimumServerVersion} from '@/utils/version';

/** A file from the device's file or photo picker. */
export interface PickedFile {
    uri: string;
    fileName?: string | null;
    name?: string | null;
    path?: string | null;
}

export interface FileUploadData {
    uri: string;
    name: string;
    type: string;
    extension: string;
}

/** Determines the name and type for the upload. A ".heic" photo gets those of a JPEG, so it has to be converted. */
export function buildFileUploadData({uri, fileName, name: ownName, path}: PickedFile): FileUploadData {
    const name = fileName || ownName || path || uri;
    const extension = getExtension(name);
    return /heic/i.test(extension)
        ? {uri, name: name.replace(/[^.]*$/, 'jpg'), type: 'image/jpeg', extension: 'JPG'}
        : {uri, name, type: lookupMimeType(name), extension};
}

/**
 * Encodes a file name for the `filename` parameter of a multipart header, and appends `filename*`, which declares the
 * encoding as UTF-8.
 */
export function encodeHeaderURIStringToUTF8(fileName: string): string {
    const encoded = encodeURIComponent(fileName.toWellFormed());
    return `${encoded}"; filename*="utf-8''${encoded}`;
}

const DEFAULT_MAX_FILE_SIZE = 50 * 1024 * 1024;

/** The maximum size of an uploaded file in bytes. 50 MB if the server doesn't say. */
export const getAllowedServerMaxFileSize = (config?: ClientConfig | null): number =>
    config?.MaxFileSize ? Number.parseInt(config.MaxFileSize, 10) : DEFAULT_MAX_FILE_SIZE;

/** The maximum number of files in a post. */
export const getMaxFileCount = (serverVersion: string): number => (isMinimumServerVersion(serverVersion, 6) ? 10 : 5);
