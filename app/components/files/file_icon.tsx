/*
 * Picks a glyph and a color for a file from one table and draws them as an icon. The key is the
 * kind that `getFileType` finds, or `broken` for a picture that failed to load.
 */
import type {GlyphName} from '@/components/icons/icon_glyphs';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {type AnyFile, type FileKind, getFileType} from '@/model/files/files';

const BLUE = '#338aff';
const ORANGE = '#ed522a';
const GREY = '#999999';

/**
 * The record type demands an entry for each `FileKind`, so a new kind doesn't compile until it has
 * an icon here.
 */
const kinds: Record<FileKind | 'broken', [glyph: GlyphName, color: string]> = {
    audio: ['file-audio-outline-large', BLUE],
    code: ['file-code-outline-large', BLUE],
    image: ['file-image-outline-large', BLUE],
    other: ['file-generic-outline-large', BLUE],
    patch: ['file-patch-outline-large', BLUE],
    pdf: ['file-pdf-outline-large', ORANGE],
    presentation: ['file-powerpoint-outline-large', ORANGE],
    spreadsheet: ['file-excel-outline-large', '#1ca660'],
    text: ['file-text-outline-large', GREY],
    video: ['file-video-outline-large', BLUE],
    word: ['file-word-outline-large', BLUE],
    zip: ['file-zip-outline-large', BLUE],
    broken: ['file-image-broken-outline-large', GREY],
};

interface Props {
    file?: AnyFile;
    failed?: boolean;
    size?: number;
}

/** The icon for the `extension` of a file, or that of a broken image if `failed` is true. */
export function FileIcon({file, failed = false, size}: Props) {
    // `failed` is checked first, so a caller that sets it needs no `file`.
    const [glyph, color] = kinds[failed ? 'broken' : getFileType(file)];
    return <OrvicIcon name={glyph} color={color} size={size} />;
}
