import {invalidParam} from './errors';

export interface Part {
    name: string;
    /** Only files have one. */
    fileName?: string;
    type: string;
    content: Buffer;
}

const BREAK = '\r\n';
const HEADERS_END = BREAK + BREAK;

const parameter = (headers: string, name: string): string | undefined =>
    new RegExp(`;\\s*${name}="([^"]*)"`, 'i').exec(headers)?.[1];

/** What was encoded for the header's sake: all of the name by apps, quotes and line breaks by browsers. */
const decode = (name: string): string =>
    name.replace(/(%[0-9a-f]{2})+/gi, bytes => Buffer.from(bytes.replaceAll('%', ''), 'hex').toString());

function readPart(part: Buffer): Part {
    const end = part.indexOf(HEADERS_END);
    const headers = part.subarray(0, end).toString();
    const fileName = parameter(headers, 'filename');
    return {
        name: parameter(headers, 'name') ?? '',
        fileName: fileName === undefined ? undefined : decode(fileName),
        type: /^content-type:\s*([^\r;]+)/im.exec(headers)?.[1]?.trim() ?? '',
        content: part.subarray(end + HEADERS_END.length),
    };
}

/**
 * A form's parts in their order. The apps name a file twice in its header, the second time as `filename*` in quotes,
 * at which the parsers of the platform and of common packages give up.
 */
export function readMultipart(contentType: string | undefined, body: Buffer): Part[] {
    const [, quoted, plain] = /^multipart\/form-data;.*boundary=(?:"([^"]+)"|([^;\s]+))/i.exec(contentType ?? '') ?? [];
    const boundary = quoted ?? plain;
    if (boundary === undefined) {
        throw invalidParam('form');
    }
    const delimiter = `${BREAK}--${boundary}`;
    const parts: Part[] = [];
    let start = body.indexOf(`--${boundary}`) + delimiter.length;
    for (let end = body.indexOf(delimiter, start); end >= 0; end = body.indexOf(delimiter, start)) {
        parts.push(readPart(body.subarray(start, end)));
        start = end + delimiter.length + BREAK.length;
    }
    return parts;
}
