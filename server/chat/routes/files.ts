/*
 * Stores uploaded files and sends them back whole, in part, as a preview or through a public link.
 * Requests with a session pass a check of the file's channel, while public requests have to
 * present the key that was created with the link. Both ways begin with the same lookup, so
 * deleting a post closes them together. The answer's headers are chosen from the stored type,
 * because that type comes from the uploader and decides what a browser does with the content.
 */
import type {Chat} from '../chat';
import {type FileRow, withoutStored} from '../db';
import {ApiError, invalidParam, notFound} from '../errors';
import {type Ctx, type Routes, readForm, sendStored} from '../http';
import {getPreview, readImageInfo} from '../images';
import {getReadableChannel} from '../rules/channels/channel_access';
import {addFile} from '../rules/files';
import {assertPermission} from '../rules/permissions';

/** The types that browsers can show without running scripts in them. Files of other types can only be downloaded. */
const INLINE_TYPES = new Set([
    'application/pdf',
    'audio/mp4',
    'audio/mpeg',
    'audio/ogg',
    'audio/wav',
    'image/avif',
    'image/bmp',
    'image/gif',
    'image/jpeg',
    'image/png',
    'image/webp',
    'text/plain',
    'video/mp4',
    'video/quicktime',
    'video/webm',
]);

/** Removes folders from a file's name. */
const getBaseName = (name: string): string => name.split(/[\\/]/).at(-1) ?? '';

/** Sends a file, or the part that the "Range" header asks for. Video players load the part that they play. */
function sendFile(c: Ctx, {name, stored, create_at = 0}: FileRow): Response {
    const {content} = stored;
    // The whole type has to match, so one with parameters or a second type added to it counts as
    // unknown and is downloaded.
    const isInline = INLINE_TYPES.has(stored.type);
    const disposition = isInline && !c.req.query('download') ? 'inline' : 'attachment';
    // No page can run a file of this type as a script, or apply it as a style sheet.
    const type = isInline ? stored.type.replace(/^text\/.*/, '$&; charset=utf-8') : 'application/octet-stream';
    // The encoded form allows any character in a name, including quotes and line breaks, which
    // would otherwise break the header.
    c.header('Content-Disposition', `${disposition};filename*=UTF-8''${encodeURIComponent(name)}`);
    c.header('Accept-Ranges', 'bytes');
    // Understands a single range with a start, such as "bytes=5-" or "bytes=1-3". Other forms,
    // such as "bytes=-500" or a list of ranges, leave from undefined and get the whole file.
    const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(c.req.header('Range') ?? '') ?? [];
    const start = Number(from);
    if (from === undefined || start >= content.byteLength) {
        return sendStored(c, {content, type}, create_at);
    }
    // The last position in the header is included, but subarray excludes its end, hence the 1:
    // "bytes=1-3" takes positions 1 up to 4, which is three bytes. An end beyond the file is cut
    // off by subarray.
    const part = content.subarray(start, to ? Number(to) + 1 : undefined);
    c.status(206);
    // The end is calculated from the part and not copied from the request. For "bytes=0-999" of a
    // file with 10 bytes it says "bytes 0-9/10".
    c.header('Content-Range', `bytes ${start}-${start + part.byteLength - 1}/${content.byteLength}`);
    return sendStored(c, {content: part, type}, create_at);
}

function fileFromPath({db}: Chat, c: Ctx): FileRow {
    const file = db.files.get(c.req.param('file_id') ?? '');
    // A file without a post passes, since uploads come before the post that will contain them. A
    // file whose post is deleted counts as missing, although its row still exists.
    if (!file || db.posts.get(file.post_id)?.delete_at) {
        throw notFound('file_info');
    }
    return file;
}

/** Serves files by their public link, without a session. */
export const publicFiles: Routes = (api, chat) => {
    api.get('/files/:file_id/public', c => {
        const file = fileFromPath(chat, c);
        const key = chat.db.publicLinks.get(file.id);
        // The check for undefined is essential. Without it, a request without "h" would equal the
        // missing key of a file that has no link, and the file would be sent. A wrong key gets the
        // same error as an unknown file.
        if (key === undefined || c.req.query('h') !== key) {
            throw notFound('file_info');
        }
        return sendFile(c, file);
    });
};

/** Uploads, downloads and previews of files, and the creation of public links. */
export const files: Routes = (api, chat) => {
    // Uploaders can open their own files without a check of the channel. Everyone else has to be
    // able to read the channel that the file was uploaded to.
    const readableFileFromPath = (c: Ctx) => {
        const file = fileFromPath(chat, c);
        if (file.user_id !== c.get('user').id) {
            getReadableChannel(chat, c.get('user'), file.channel_id);
        }
        return file;
    };

    api.post('/files', async c => {
        const user = c.get('user');
        if (chat.db.config.EnableFileAttachments !== 'true') {
            throw new ApiError(501, 'api.file.attachments.disabled.app_error', 'File attachments have been disabled.');
        }
        // The form has to be read before the channel can be checked, because the channel's id is
        // one of its parts.
        const parts = await readForm(c, chat);
        const texts = (name: string) => parts.filter(part => part.name === name).map(part => part.content.toString());
        const channel = getReadableChannel(chat, user, texts('channel_id')[0] ?? '');
        assertPermission(chat, user, 'upload_file', {channelId: channel.id});
        // A file name is what separates files from text fields, whatever the part is called.
        const uploads = parts.filter(part => part.fileName !== undefined);
        if (uploads.length === 0) {
            throw invalidParam('files');
        }
        // The pictures are read at the same time, but Promise.all keeps the order of the uploads.
        // Clients can therefore match file_infos with client_ids by position.
        const added = await Promise.all(
            uploads.map(async ({fileName = '', type, content}) => {
                const image = await readImageInfo(content);
                return addFile(chat, user, channel, {name: getBaseName(fileName), type, content, image});
            }),
        );
        return c.json({file_infos: added.map(withoutStored), client_ids: texts('client_ids')}, 201);
    });

    api.get('/files/:file_id', c => sendFile(c, readableFileFromPath(c)));

    // Returns a handler for one size, so both routes share the access check and the refusal of
    // files without a preview.
    const createPreviewHandler = (size: 'thumbnail' | 'preview') => async (c: Ctx) => {
        const file = readableFileFromPath(c);
        if (!file.has_preview_image) {
            throw new ApiError(
                400,
                'api.file.get_file_preview.no_preview.app_error',
                'File doesn’t have a preview image.',
            );
        }
        return sendStored(c, await getPreview(file.stored, size), file.create_at ?? 0);
    };
    api.get('/files/:file_id/thumbnail', createPreviewHandler('thumbnail'));
    api.get('/files/:file_id/preview', createPreviewHandler('preview'));

    api.get('/files/:file_id/link', c => {
        const file = readableFileFromPath(c);
        const {EnablePublicLink, SiteURL} = chat.db.config;
        if (EnablePublicLink !== 'true') {
            throw new ApiError(501, 'api.file.get_public_link.disabled.app_error', 'Public links have been disabled.');
        }
        assertPermission(chat, c.get('user'), 'get_public_link', {channelId: file.channel_id});
        // The link lives as long as the post: fileFromPath closes it when the post is deleted,
        // which needs a post to look at.
        if (!file.post_id) {
            throw new ApiError(
                400,
                'api.file.get_public_link.no_post.app_error',
                'The file is not attached to a post.',
            );
        }
        // Uses an existing key again, so asking twice gives the same link and links that were
        // shared before keep working.
        const key = chat.db.publicLinks.get(file.id) ?? chat.newId();
        chat.db.publicLinks.set(file.id, key);
        // Without a configured address, the link uses the origin under which this request reached
        // the server.
        const site = SiteURL || new URL(c.req.url).origin;
        return c.json({link: `${site}/api/v4/files/${file.id}/public?h=${key}`});
    });
};
