/*
 * Draws the custom emojis as layers of simple shapes and turns them into PNG bytes. Three are
 * composed by hand, and the others combine each of 20 crops with each of 11 moods, which makes 223
 * pictures. The layer lists are built once when the module loads, while painting starts only when
 * `drawEmojis` is called. All coordinates assume a picture of 96 by 96, so changing `SIZE` alone
 * would not scale the drawings.
 */
import {background, box, circle, ellipse, type Layer, line, paint} from './paint';

const SIZE = 96;

const LEAF: readonly Layer[] = [
    {color: '3d7a2e', shape: line(48, 40, 48, 84, 7)},
    {color: '57a041', shape: ellipse(30, 40, 20, 12)},
    {color: '3d7a2e', shape: ellipse(66, 30, 22, 13)},
];

/**
 * Later layers cover earlier ones. In `ship_it` the hull spans y 50 to 70 and the water starts at
 * 66, so the hull hides the water where they overlap. In `thirsty` a circle and a tall ellipse of
 * one colour merge into a drop.
 */
const EMOJIS: Record<string, readonly Layer[]> = {
    sprig: [{color: 'fbfbf9', shape: background}, ...LEAF],
    ship_it: [
        {color: 'bfe0f2', shape: background},
        {color: '4f8fb8', shape: box(0, 66, 96, 30)},
        {color: 'b5462f', shape: box(16, 50, 64, 20, 8)},
        {color: 'ffffff', shape: box(34, 30, 26, 20, 3)},
        {color: '1b1d22', shape: box(48, 14, 8, 18, 2)},
    ],
    thirsty: [
        {color: 'f7e6cf', shape: background},
        {color: '4f8fb8', shape: circle(48, 60, 23)},
        {color: '4f8fb8', shape: ellipse(48, 42, 13, 30)},
    ],
};

/**
 * The keys become the second half of the emoji names, as in `happy_tomato`. Colours have no `#`,
 * because `paint` adds it.
 */
const CROPS: Record<string, string> = {
    tomato: 'd9432f',
    pepper: 'f2b441',
    aubergine: '7a3e9d',
    cucumber: '57a041',
    pumpkin: 'e8772e',
    radish: 'd8507f',
    beetroot: '8c2a4f',
    potato: 'c79a63',
    onion: 'd9a441',
    turnip: 'c9b3dc',
    lemon: 'f5dc4c',
    lime: '9ccb3b',
    peach: 'f5a77f',
    plum: '5f3a86',
    cherry: 'b71f3a',
    olive: '7f8a34',
    blueberry: '4663a8',
    apple: 'c8352f',
    pear: 'c2cc4e',
    melon: '8fcf8a',
};

/**
 * Calls `shape` for both eyes, at x 34 and 62, which lie 14 to either side of the middle at 48.
 */
const eyes = (shape: (x: number) => Layer): Layer[] => [shape(34), shape(62)];
const dark = '1b1d22';
const openEyes = eyes(x => ({color: dark, shape: ellipse(x, 50, 5, 7)}));
const closedEyes = eyes(x => ({color: dark, shape: line(x - 6, 50, x + 6, 50, 4)}));
const mouth = (x1: number, y1: number, x2: number, y2: number): Layer => ({
    color: dark,
    shape: line(x1, y1, x2, y2, 4),
});
/**
 * y grows downwards, so a smile has its middle point at 70, below its ends at 64. The frown turns
 * this round.
 */
const smile: Layer[] = [mouth(36, 64, 48, 70), mouth(48, 70, 60, 64)];
const frown: Layer[] = [mouth(36, 71, 48, 65), mouth(48, 65, 60, 71)];
/**
 * Sits below an eye, whose centre is at y 50. `crying` places its tears at 30 and 66, a little
 * outside the eyes.
 */
const tear = (x: number): Layer => ({color: '7cc4ea', shape: ellipse(x, 64, 4, 8)});

/**
 * Only the face is listed here, and the crop's body and leaves go underneath it. Order matters
 * within a mood too: the red tongue of `laughing` must follow the dark mouth, which would
 * otherwise hide it.
 */
const MOODS: Record<string, readonly Layer[]> = {
    happy: [...openEyes, ...smile],
    sad: [...openEyes, ...frown],
    sleepy: [...closedEyes, mouth(44, 68, 52, 68)],
    calm: [...closedEyes, ...smile],
    surprised: [...openEyes, {color: dark, shape: ellipse(48, 68, 6, 8)}],
    laughing: [
        ...closedEyes,
        {color: dark, shape: ellipse(48, 66, 13, 9)},
        {color: 'd24b4e', shape: ellipse(48, 70, 8, 4)},
    ],
    crying: [...openEyes, ...frown, tear(30), tear(66)],
    angry: [...openEyes, ...frown, mouth(26, 38, 40, 43), mouth(56, 43, 70, 38)],
    winking: [{color: dark, shape: ellipse(34, 50, 5, 7)}, mouth(56, 50, 68, 50), ...smile],
    cool: [
        {color: dark, shape: box(22, 43, 24, 14, 5)},
        {color: dark, shape: box(50, 43, 24, 14, 5)},
        mouth(40, 46, 56, 46),
        ...smile,
    ],
    neutral: [...openEyes, mouth(38, 68, 58, 68)],
};

/** An emoji for each crop and mood, so that the emoji picker has more than one page of custom emoji. */
const faces = Object.entries(CROPS).flatMap(([crop, color]) =>
    Object.entries(MOODS).map(([mood, face]): [string, readonly Layer[]] => [
        `${mood}_${crop}`,
        [
            {color, shape: circle(48, 56, 36)},
            {color: '3d7a2e', shape: ellipse(38, 18, 13, 6)},
            {color: '57a041', shape: ellipse(58, 16, 13, 6)},
            ...face,
        ],
    ]),
);

/** Draws the custom emojis of the sample as PNG. */
export const drawEmojis = (): Promise<Array<[name: string, picture: Uint8Array]>> =>
    Promise.all(
        [...Object.entries(EMOJIS), ...faces].map(
            async ([name, layers]): Promise<[string, Uint8Array]> => [
                name,
                await paint(SIZE, SIZE, layers).png().toBuffer(),
            ],
        ),
    );
