/*
 * Tests uploads, downloads, previews and size limits against a real server over HTTP. One server
 * is started for all tests, so they share its users, files and configuration, and run in the order
 * in which they stand. Helpers create a new session for each request and build the bodies by hand
 * where a library would hide the detail being tested. Some pictures are little more than a header,
 * which lets the tests claim huge dimensions at little cost.
 */
import {crc32, deflateSync} from 'node:zlib';
import sharp from 'sharp';
import {afterAll, beforeAll, expect, test} from 'vitest';
import {byName} from '../by_name';
import {addEmoji} from '../rules/emojis';
import {createPost, deletePost} from '../rules/posts/posts';
import {createSession} from '../rules/users/sessions';
import {type ChatServer, startChatServer} from '../server';

let server: ChatServer;
beforeAll(async () => {
    server = await startChatServer();
});
afterAll(() => server.close());

/**
 * Requests run as the named user, so a test can compare what different users may open. Additional
 * headers, such as Range, are merged in last.
 */
const get = (username: string, path: string, headers = {}) => {
    const {token} = createSession(server.chat, byName(server.chat).user(username));
    return fetch(`${server.url}/api/v4/files${path}`, {headers: {Authorization: `Bearer ${token}`, ...headers}});
};

/** Uploads a file in a form like that of the mobile apps, which repeat the file's name. */
function upload(name: string, type: string, content: Uint8Array) {
    const {user, channel} = byName(server.chat);
    // Quotes and line breaks in a name would end the header early. Encoded, they survive, and the
    // server has to decode them again.
    const encoded = encodeURIComponent(name);
    // Starts a part: the boundary line, its headers and the blank line that separates them from
    // the content. The caller adds the content and the line break after it.
    const part = (headers: string) => `--b\r\nContent-Disposition: form-data; ${headers}\r\n\r\n`;
    return fetch(`${server.url}/api/v4/files`, {
        method: 'POST',
        headers: {
            Authorization: `Bearer ${createSession(server.chat, user('ben')).token}`,
            'Content-Type': 'multipart/form-data; boundary=b',
        },
        body: Buffer.concat([
            Buffer.from(`${part('name="channel_id"')}${channel('budget').id}\r\n${part('name="client_ids"')}uid1\r\n`),
            Buffer.from(
                part(`name="files"; filename="${encoded}"; filename*="utf-8''${encoded}"\r\nContent-Type: ${type}`),
            ),
            content,
            Buffer.from('\r\n--b--\r\n'),
        ]),
    });
}

test('members can open an uploaded picture until its post is deleted', async () => {
    const {chat} = server;
    const {user, channel} = byName(chat);
    const picture = await sharp({create: {width: 400, height: 200, channels: 3, background: 'green'}})
        .png()
        .toBuffer();
    // The name holds accents, quotes and a line break, so the comparison below also proves that it
    // comes back unchanged.
    const answer = await upload('résumé "2"\n.png', 'image/png', picture);
    const {file_infos, client_ids} = await answer.json();
    expect([answer.status, client_ids]).toEqual([201, ['uid1']]);
    expect(file_infos).toMatchObject([
        {name: 'résumé "2"\n.png', extension: 'png', size: picture.length, width: 400, height: 200},
    ]);
    const [{id, mini_preview}] = file_infos;
    // The picture of 400 × 200 is reduced by 25 to a width of 16, which gives a height of 8 and
    // keeps the proportions.
    expect(await sharp(Buffer.from(mini_preview, 'base64')).metadata()).toMatchObject({width: 16, height: 8});

    const post = createPost(chat, user('ben'), {channel_id: channel('budget').id, message: '', file_ids: [id]});
    expect(Buffer.from(await (await get('ada', `/${id}`)).arrayBuffer())).toEqual(picture);
    const thumbnail = Buffer.from(await (await get('ada', `/${id}/thumbnail`)).arrayBuffer());
    // Here the factor is 2.5: 400 × 200 becomes 160 × 80.
    expect(await sharp(thumbnail).metadata()).toMatchObject({width: 160, height: 80});
    // The user cleo can't read the channel, and previews are refused like the file itself.
    expect((await get('cleo', `/${id}/preview`)).status).toBe(403);

    // A PNG starts with one byte outside ASCII, followed by the letters PNG. Positions 1 to 3,
    // both included, are therefore exactly these letters.
    const part = await get('ada', `/${id}`, {Range: 'bytes=1-3'});
    expect([part.status, part.headers.get('content-range'), await part.text()]).toEqual([
        206,
        `bytes 1-3/${picture.length}`,
        'PNG',
    ]);

    const {link} = await (await get('ben', `/${id}/link`)).json();
    expect((await fetch(link)).status).toBe(200);
    // One additional character makes the key in the link wrong, and the answer is the same 404 as
    // for a missing file.
    expect((await fetch(`${link}x`)).status).toBe(404);

    // The file isn't deleted directly. Its post is marked as deleted, which has to close both the
    // normal path and the public link that worked a moment ago.
    deletePost(chat, post);
    expect((await get('ada', `/${id}`)).status).toBe(404);
    expect((await fetch(link)).status).toBe(404);
});

test('creates a preview of an AVIF picture', async () => {
    const picture = sharp({create: {width: 40, height: 20, channels: 3, background: 'green'}});
    const {file_infos} = await (await upload('green.avif', 'image/avif', await picture.avif().toBuffer())).json();
    expect(file_infos).toMatchObject([{width: 40, height: 20, has_preview_image: true}]);
});

/** Creates a PNG with one bit per pixel, by default a black one. */
function createPng(side: number, pixels = Buffer.alloc(side * (1 + side / 8))): Buffer {
    // A PNG chunk is the length of the data, the type, the data and a checksum. The checksum
    // covers type and data, while the length counts the data alone.
    const createChunk = (type: string, data: Buffer) => {
        const content = Buffer.concat([Buffer.from(type), data]);
        const [length, checksum] = [Buffer.alloc(4), Buffer.alloc(4)];
        length.writeUInt32BE(data.length);
        checksum.writeUInt32BE(crc32(content));
        return Buffer.concat([length, content, checksum]);
    };
    // Width and height take four bytes each, and the byte at position 8 is the bit depth. The
    // remaining zeros mean greyscale with the standard compression and filter, and no interlacing.
    const header = Buffer.alloc(13);
    header.writeUInt32BE(side, 0);
    header.writeUInt32BE(side, 4);
    header.writeUInt8(1, 8);
    // By default each row has one filter byte and one bit per pixel, so the side has to be a
    // multiple of 8. A side of 800 gives 800 × 101 = 80,800 bytes before compression.
    return Buffer.concat([
        Buffer.from('89504e470d0a1a0a', 'hex'),
        createChunk('IHDR', header),
        createChunk('IDAT', deflateSync(pixels)),
        createChunk('IEND', Buffer.alloc(0)),
    ]);
}

// A picture with too many pixels is still accepted as a file. It just goes without a preview.
test.each([
    [800, true],
    [16_000, false],
])('stores a picture with a side of %i pixels, with a preview: %s', async (side, has_preview_image) => {
    const {file_infos} = await (await upload('black.png', 'image/png', createPng(side))).json();
    expect(file_infos).toMatchObject([{has_preview_image}]);
});

/** Creates the header of a BMP picture, from which browsers draw a black one. */
function createBmp(side: number): Buffer {
    // The file header has 14 bytes and the information header 40, which makes 54. The value 40 at
    // position 14 is the second header's own size. Width and height follow, and a negative height
    // means that rows run from top to bottom.
    const header = Buffer.alloc(54);
    header.write('BM');
    header.writeUInt32LE(40, 14);
    header.writeInt32LE(side, 18);
    header.writeInt32LE(-side, 22);
    return header;
}

/** Without the pixels, which take seconds to compress. */
const createPicture = {
    // The dimensions stand in the header, so it is enough for checks that happen before the pixels
    // are decoded.
    png: (side: number) => createPng(side, Buffer.alloc(0)),
    bmp: createBmp,
    // Not a picture at all, whatever type the upload claims. The side is ignored.
    gif: () => Buffer.from('a text'),
};

const uploadProfilePicture = (type: string, content: Uint8Array) => {
    const form = new FormData();
    form.set('image', new Blob([Uint8Array.from(content)], {type}));
    const {token} = createSession(server.chat, byName(server.chat).user('ben'));
    // Leaves out the content type on purpose of the form: fetch sets it itself, together with the
    // boundary that it generates.
    const headers = {Authorization: `Bearer ${token}`};
    return fetch(`${server.url}/api/v4/users/me/image`, {method: 'POST', headers, body: form});
};

// A side of 16,000 means 256 million pixels, just under sharp's default limit of 268,402,689,
// while 20,000 means 400 million and exceeds it. The refusal of 16,000 therefore can't come from
// that default.
test.each([
    ['png', 800, 200],
    ['png', 16_000, 400],
    ['png', 20_000, 400],
    ['bmp', 800, 200],
    ['bmp', 16_000, 400],
    ['gif', 1, 400],
] as const)('answers a profile picture in %s with a side of %i pixels with %i', async (format, side, status) => {
    expect((await uploadProfilePicture(`image/${format}`, createPicture[format](side))).status).toBe(status);
});

test('shrinks large profile pictures, which keep their transparency', async () => {
    const picture = sharp({create: {width: 1024, height: 600, channels: 4, background: 'transparent'}});
    // Both sides are halved, from 1024 × 600 to 512 × 300, and the stored format is WebP although
    // a PNG was sent.
    await uploadProfilePicture('image/png', await picture.png().toBuffer());
    const {content = Buffer.alloc(0), type} = byName(server.chat).user('ben').picture ?? {};
    expect(type).toBe('image/webp');
    expect(await sharp(content).metadata()).toMatchObject({format: 'webp', width: 512, height: 300, hasAlpha: true});
});

// The client chooses the type of an upload. The last row begins with a harmless type but isn't
// equal to it, so it shows that the whole text has to match for a file to be shown inline.
test.each([
    ['image/png', 'inline'],
    ['image/svg+xml', 'attachment'],
    ['text/html', 'attachment'],
    ['image/png, text/html', 'attachment'],
])('sends a file of the type %s as %s', async (type, disposition) => {
    const {file_infos} = await (await upload('page', type, Buffer.from('<script>1</script>'))).json();
    const {headers} = await get('ben', `/${file_infos[0].id}`);
    expect(headers.get('content-disposition')).toMatch(disposition);
    expect(headers.get('x-content-type-options')).toBe('nosniff');
});

test('files and emojis of a user share the space', () => {
    const {chat} = server;
    const user = byName(chat).user('cleo');
    // Calls the rule directly, which spares sending the data over HTTP. Eleven pictures of 100 MB
    // make 1.1 GB, more than one user may store.
    const add = (count: number) => {
        for (let index = 0; index < count; index++) {
            addEmoji(chat, user, `large${index}`, {content: new Uint8Array(100_000_000), type: 'image/png'});
        }
    };
    expect(() => add(11)).toThrow('no space left');
    // Releases the large buffers and the space that they take up for the user.
    chat.db.emojis.clear();
});

test('refuses invalid and too large bodies', async () => {
    const {token} = createSession(server.chat, byName(server.chat).user('ada'));
    const send = async (path: string, type: string, body: BodyInit) => {
        const headers = {Authorization: `Bearer ${token}`, 'Content-Type': type};
        // Node's fetch demands the duplex option when the body is a stream, as in the last request
        // of this test.
        const options = {method: 'POST', headers, body, duplex: 'half'};
        return [path, (await fetch(`${server.url}/api/v4${path}`, options)).status];
    };
    // The content type names no boundary, so the body can't be split into parts. Each route that
    // takes a form has to answer 400.
    for (const path of ['/users/me/image', '/emoji', '/files']) {
        expect(await send(path, 'multipart/form-data', 'x')).toEqual([path, 400]);
    }
    // One byte more than 1 MiB. The path shows that the limit also holds for a login.
    expect(await send('/users/login', 'application/json', 'x'.repeat(2 ** 20 + 1))).toEqual(['/users/login', 413]);
    // Stays in force on the shared server, so a test that uploads larger files has to stand before
    // this one.
    server.chat.db.config.MaxFileSize = '1000';
    // Delivers another 10,000 bytes whenever it is asked and never ends. The server can answer 413
    // only if it counts while reading, as waiting for the end would take forever.
    const endless = new ReadableStream({pull: controller => controller.enqueue(new Uint8Array(10_000))});
    expect(await send('/files', 'multipart/form-data; boundary=b', endless)).toEqual(['/files', 413]);
});
