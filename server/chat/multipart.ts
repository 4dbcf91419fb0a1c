import {invalidParam} from './errors';
import {assertCount, MAX_BOUNDARY_LENGTH, MAX_FORM_PARTS, MAX_PART_HEADER_BYTES} from './limits';

export interface Part {
    name: string;
    /** Undefined for texts. */
    fileName?: string;
    type: string;
    content: Buffer;
}

const LINE_BREAK = '\r\n';
const HEADERS_END = LINE_BREAK + LINE_BREAK;

const getParameter = (headers: string, name: string): string | undefined =>
    new RegExp(`;\\s*${name}="([^"]*)"`, 'i').exec(headers)?.[1];

/** Decodes a file name: apps percent-encode all of it, and browsers only quotes and line breaks. */
const decodeFileName = (name: string): string =>
    name.replace(/(%[0-9a-f]{2})+/gi, bytes => Buffer.from(bytes.replaceAll('%', ''), 'hex').toString());

function parsePart(part: Buffer): Part {
    const end = part.subarray(0, MAX_PART_HEADER_BYTES).indexOf(HEADERS_END);
    if (end < 0) {
        throw invalidParam('form');
    }
    const headers = part.subarray(0, end).toString();
    const fileName = getParameter(headers, 'filename');
    return {
        name: getParameter(headers, 'name') ?? '',
        fileName: fileName === undefined ? undefined : decodeFileName(fileName),
        type: /^content-type:\s*([^\r;]+)/im.exec(headers)?.[1]?.trim() ?? '',
        content: part.subarray(end + HEADERS_END.length),
    };
}

/**
 * Parses a "multipart/form-data" body, and throws for other content types. Node's own parser and common packages fail
 * for the forms of the mobile apps, which repeat the file's name as `filename*` in quotes.
 */
export function parseMultipart(contentType: string | undefined, body: Buffer): Part[] {
    const [, quoted, plain] = /^multipart\/form-data;.*boundary=(?:"([^"]+)"|([^;\s]+))/i.exec(contentType ?? '') ?? [];
    const boundary = quoted ?? plain;
    if (boundary === undefined || boundary.length > MAX_BOUNDARY_LENGTH) {
        throw invalidParam('form');
    }
    const delimiter = `${LINE_BREAK}--${boundary}`;
    const parts: Part[] = [];
    let start = body.indexOf(`--${boundary}`) + delimiter.length;
    for (let end = body.indexOf(delimiter, start); end >= 0; end = body.indexOf(delimiter, start)) {
        assertCount('parts in the form', parts.length + 1, MAX_FORM_PARTS);
        parts.push(parsePart(body.subarray(start, end)));
        start = end + delimiter.length + LINE_BREAK.length;
    }
    return parts;
}
