/*
 * Builds a profile picture by putting fixed SVG fragments together in a set order. A `Look` names
 * entries of the tables for skin, hair and extras, and `drawPortrait` looks them up, wraps them in
 * groups that supply the colour, and returns the bytes with their media type. The fragments share
 * one grid of 128 by 128 units, so a part fits only as long as the head keeps its place.
 */
import type {StoredFile} from '../../chat/db';

/**
 * The parts of a portrait. `color` is that of the hair. `shirt` and `background` are colours as six hexadecimal digits.
 */
export interface Look {
    /**
     * The types of the names come from the tables, so a new entry there can be used at once, and a
     * misspelt name does not compile.
     */
    skin: keyof typeof SKINS;
    hair: keyof typeof HAIR;
    color: keyof typeof HAIR_COLORS;
    /**
     * Written without "#", which is added when the SVG is built. The same holds for `background`
     * and for the colours in the tables.
     */
    shirt: string;
    background: string;
    /**
     * May be left out, which means none. Extras of the same group are drawn in the order given
     * here, so a later one lies over an earlier one.
     */
    extras?: ReadonlyArray<keyof typeof EXTRAS>;
}

const SKINS = {porcelain: 'f6d7c3', peach: 'eebd9b', olive: 'd9a577', tan: 'c08a5c', brown: '8f5b3c', dark: '5d3a29'};

const HAIR_COLORS = {
    black: '23201f',
    brown: '5a3a28',
    chestnut: '8a4b2d',
    ginger: 'c4622d',
    blond: 'dcb26a',
    grey: 'a9a9ad',
    white: 'e6e4e0',
    teal: '2c7f86',
};

/** The hair behind the head, and in front of it. */
const HAIR = {
    bald: ['', ''],
    buzz: ['', '<path d="M39 56c-2-24 12-34 25-34s27 10 25 34c-4-16-12-20-25-20s-21 4-25 20z"/>'],
    short: [
        '',
        '<path d="M37 58c-5-28 11-40 29-39 15 0 26 12 24 38l-4 2c0-12-4-19-9-22-10 6-24 7-33 4-3 4-4 9-4 18z"/>',
    ],
    side: [
        '',
        '<path d="M37 60c-6-30 10-42 28-42 17 0 29 12 25 41l-4 1c-1-12-4-18-11-23-8 4-22 5-31 0-3 5-4 12-3 22z"/>',
    ],
    curly: [
        '<path d="M64 14c-8-3-17 1-19 8-9 1-13 10-9 17-6 6-4 16 4 19h48c8-3 10-13 4-19 4-7 0-16-9-17-2-7-11-11-19-8z"/>',
        '<path d="M40 50c-2-8 2-16 8-18 4-5 10-6 16-4 6-2 12-1 16 4 6 2 10 10 8 18-5-9-11-10-15-9-6-4-12-4-18 0-4-1-10 0-15 9z"/>',
    ],
    bob: [
        '<path d="M34 84c-6-20-6-66 30-66s36 46 30 66c-8 4-52 4-60 0z"/>',
        '<path d="M39 60c-1-24 8-36 25-36s26 12 25 36c-5-11-13-17-20-20-6 9-18 16-30 20z"/>',
    ],
    long: [
        '<path d="M32 112c-4-30-8-94 32-94s36 64 32 94c-16 6-48 6-64 0z"/>',
        '<path d="M39 62c-1-26 9-38 25-38s26 12 25 38c-3-12-10-20-25-24-12 4-21 12-25 24z"/>',
    ],
    bun: [
        '<circle cx="64" cy="16" r="11"/>',
        '<path d="M38 56c-3-22 10-34 26-34s29 12 26 34c-4-12-12-19-26-19s-22 7-26 19z"/>',
    ],
    ponytail: [
        '<path d="M82 26c22 0 24 34 18 60-8-2-10-20-14-34z"/>',
        '<path d="M38 56c-4-24 10-36 26-36s30 12 26 36c-4-10-9-16-16-19-12 8-28 9-36 19z"/>',
    ],
    waves: [
        '<path d="M36 92c-10-8-2-16-6-26-6-22 6-48 34-48s40 26 34 48c-4 10 4 18-6 26-10 5-46 5-56 0z"/>',
        '<path d="M39 62c-3-25 7-38 27-38 17 0 25 13 23 38-5-7-6-15-12-21-10 2-28 4-38 21z"/>',
    ],
    scarf: [
        '<path d="M32 104c-6-34-4-88 32-88s38 54 32 88c-14 8-50 8-64 0z"/>',
        '<path fill-rule="evenodd" d="M34 66c-4-30 8-48 30-48s34 18 30 48c-4 24-18 34-30 34s-26-10-30-34zm8-6c0 18 10 28 22 28s22-10 22-28-8-26-22-26-22 8-22 26z"/>',
    ],
} as const;

/**
 * Glasses, earrings and freckles bring their own colours. The beard and the moustache have none
 * and inherit that of the group around them, so they have to be listed in `BEARDS` to match the
 * hair. The lenses share their centres, (54, 60) and (74, 60), with the eyes in `drawPortrait`;
 * move them together.
 */
const EXTRAS = {
    glasses:
        '<g fill="none" stroke="#2d2a32" stroke-width="2.2"><circle cx="54" cy="60" r="7.5"/><circle cx="74" cy="60" r="7.5"/><path d="M61.5 59q2.500-2 5 0"/></g>',
    earrings: '<g fill="#e2b33c"><circle cx="40" cy="70" r="2.4"/><circle cx="88" cy="70" r="2.4"/></g>',
    freckles:
        '<g fill="#a55f3d" opacity=".5"><circle cx="49" cy="69" r="1"/><circle cx="53" cy="71" r="1"/><circle cx="75" cy="71" r="1"/><circle cx="79" cy="69" r="1"/></g>',
    beard: '<path d="M41 64c0 22 10 30 23 30s23-8 23-30c-5 8-12 9-16 8-4-2-10-2-14 0-4 1-11 0-16-8z"/>',
    moustache: '<path d="M52 75c4-5 9-5 12-2 3-3 8-3 12 2-5 2-9 2-12 0-3 2-7 2-12 0z"/>',
} as const;

/** The extras that have the colour of the hair, and that are drawn before the mouth. */
const BEARDS = ['beard', 'moustache'] as const;

/** Draws a profile picture as SVG. */
export function drawPortrait({skin, hair, color, shirt, background, extras = []}: Look): StoredFile {
    // Each hairstyle is a pair, and the order within it matters: the first part is drawn before
    // the shoulders and the face, the second after the eyes and the mouth.
    const [behind, inFront] = HAIR[hair];
    const face = `#${SKINS[skin]}`;
    const hairColor = `#${HAIR_COLORS[color]}`;
    // Compares with `some` because `includes` on this narrower list would not accept the name of
    // just any extra as its argument.
    const isBeard = (extra: keyof typeof EXTRAS) => BEARDS.some(beard => beard === extra);
    const draw = (chosen: ReadonlyArray<keyof typeof EXTRAS>) => chosen.map(extra => EXTRAS[extra]).join('');
    // SVG paints later elements over earlier ones, so this order decides what covers what. The
    // face hides the middle of the back hair, the mouth stays visible on a beard, and glasses lie
    // over both the eyes and the fringe. The `viewBox` is half the stated size, so one unit takes
    // two pixels.
    const svg = [
        '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 128 128" width="256" height="256">',
        `<rect width="128" height="128" fill="#${background}"/>`,
        `<g fill="${hairColor}">${behind}</g>`,
        `<path d="M14 128c2-24 22-31 50-31s48 7 50 31z" fill="#${shirt}"/>`,
        `<path d="M54 84h20v14c0 12-20 12-20 0z" fill="${face}"/><path d="M54 90c6 6 14 6 20 0v5c-6 5-14 5-20 0z" opacity=".15"/>`,
        `<g fill="${face}"><circle cx="40" cy="62" r="5"/><circle cx="88" cy="62" r="5"/><path d="M40 54c0-20 10-28 24-28s24 8 24 28c0 24-10 38-24 38s-24-14-24-38z"/></g>`,
        `<g fill="${hairColor}">${draw(extras.filter(isBeard))}</g>`,
        '<g fill="#2d2a32"><circle cx="54" cy="60" r="2.6"/><circle cx="74" cy="60" r="2.6"/></g>',
        '<path d="M57 78q7 6 14 0" fill="none" stroke="#7a2f2a" stroke-width="2.4" stroke-linecap="round"/>',
        `<g fill="${hairColor}">${inFront}</g>`,
        draw(extras.filter(extra => !isBeard(extra))),
        '</svg>',
    ].join('');
    return {content: new TextEncoder().encode(svg), type: 'image/svg+xml'};
}
