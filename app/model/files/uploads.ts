import type {ClientConfig} from '@/model/server';
import {getExtension, lookupMimeType} from '@/utils/mime_types';
import {isMinimumServerVersion} from '@/utils/version';

/** A file as the device's pickers hand it over. */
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

/** Pickers turn HEIC photos into JPEG, and leave them the name that the camera gave. */
export function buildFileUploadData({uri, fileName, name: ownName, path}: PickedFile): FileUploadData {
    const name = fileName || ownName || path || uri;
    const extension = getExtension(name);
    return /heic/i.test(extension)
        ? {uri, name: name.replace(/heic/i, 'jpg'), type: 'image/jpeg', extension: 'JPG'}
        : {uri, name, type: lookupMimeType(name), extension};
}

/** Goes between the quotes of a multipart header's `filename`, and gives it a second form that knows its encoding. */
export function encodeHeaderURIStringToUTF8(fileName: string): string {
    const encoded = encodeURIComponent(fileName.toWellFormed());
    return `${encoded}"; filename*="utf-8''${encoded}`;
}

const DEFAULT_MAX_FILE_SIZE = 50 * 1024 * 1024;

export const getAllowedServerMaxFileSize = (config?: ClientConfig | null): number =>
    config?.MaxFileSize ? Number.parseInt(config.MaxFileSize, 10) : DEFAULT_MAX_FILE_SIZE;

/** How many files one post may carry. */
export const getMaxFileCount = (serverVersion: string): number => (isMinimumServerVersion(serverVersion, 6) ? 10 : 5);
