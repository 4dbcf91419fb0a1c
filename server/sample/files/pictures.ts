/*
 * Renders sample pictures from lists of coloured shapes and encodes them as PNG, JPEG or GIF.
 * Helpers such as `phone` and `tomato` return groups of layers, which the tables spread into whole
 * drawings, and `drawings` merges both tables into one map. `drawPictures` passes each entry to
 * `encode`, adds the animation and returns promises without waiting, so the work on all pictures
 * starts together and a failure rejects just the promise of its own picture. The order of layers
 * counts: the background comes first, and details follow what they lie on.
 */
import sharp from 'sharp';
import {areaBelow, background, box, circle, ellipse, type Layer, line, paint} from './paint';

/**
 * The values are heights in pixels, not per cent. Each bar stands on y = 470, the lowest grid line
 * of the chart, so its top is 470 minus the value: 142 ends at 328, just above the amber line at
 * 330, and 118 ends at 352, below it. Bars start 62 apart and are 38 wide. The eleventh starts at
 * 96 + 10 * 62 = 716 and ends at 754, still inside the grid, which ends at 790.
 */
const bars = (values: readonly number[], color: string): Layer[] =>
    values.map((value, i) => ({color, shape: box(96 + i * 62, 470 - value, 38, value, 6)}));

/**
 * Places everything relative to `left`, so that two phones can stand side by side. The accent box
 * without a radius covers the rounded lower corners of the header above it, which leaves a
 * straight edge at y = 114. Cards are 78 high and start 92 apart. The fourth covers 406 to 484 and
 * fits on the screen, which ends at 510; a fifth would start at 498 and run out of the phone.
 */
const phone = (left: number, accent: string, cards: number): Layer[] => [
    {color: '1b1d22', shape: box(left, 40, 240, 480, 30)},
    {color: 'ffffff', shape: box(left + 10, 50, 220, 460, 22)},
    {color: accent, shape: box(left + 10, 50, 220, 64, 22)},
    {color: accent, shape: box(left + 10, 90, 220, 24)},
    {color: 'ffffff', shape: box(left + 30, 76, 110, 12, 6), opacity: 0.9},
    ...Array.from({length: cards}, (_, i): Layer[] => [
        {color: 'eef2f7', shape: box(left + 24, 130 + i * 92, 192, 78, 12)},
        {color: accent, shape: circle(left + 54, 169 + i * 92, 16), opacity: 0.8},
        {color: '3f4350', shape: box(left + 82, 152 + i * 92, 104, 10, 5), opacity: 0.7},
        {color: '3f4350', shape: box(left + 82, 174 + i * 92, 74, 8, 4), opacity: 0.35},
    ]).flat(),
];

/**
 * The body and its highlight grow with `radius`, while the stalk keeps its size and is only moved
 * to the top of the body. For a radius of 92 at y = 260 the body starts at 168, and the upright
 * stalk runs from 150 to 180, so it overlaps the fruit and leaves no gap.
 */
const tomato = (x: number, y: number, radius: number): Layer[] => [
    {color: 'd9432f', shape: circle(x, y, radius)},
    {color: 'ffffff', shape: ellipse(x - radius / 3, y - radius / 3, radius / 4, radius / 6), opacity: 0.5},
    {color: '3d7a2e', shape: line(x - 22, y - radius + 4, x + 22, y - radius + 8, 9)},
    {color: '3d7a2e', shape: line(x, y - radius - 18, x, y - radius + 12, 8)},
];

/**
 * Two pictures share this list, one of them enlarged, so a change here shows in both. The upright
 * bars of the glass house stand 60 apart from 150 to 450, which are the left and right edges of
 * its box; moving or widening the box means changing the bars too.
 */
const DAWN: readonly Layer[] = [
    {color: 'f7c59f', to: '5b7db1', shape: background},
    {color: 'fff1d0', shape: circle(610, 250, 62)},
    {color: '7d9b76', shape: areaBelow(x => 330 - 50 * Math.sin(x / 150))},
    {color: '4e7a51', shape: areaBelow(x => 400 - 34 * Math.sin(x / 110 + 2))},
    {color: 'e9f5f2', shape: box(150, 300, 300, 130, 4), opacity: 0.85},
    {color: 'e9f5f2', shape: ellipse(300, 302, 150, 62), opacity: 0.85},
    ...[0, 1, 2, 3, 4, 5].map(i => ({color: '9fbfb9', shape: line(150 + i * 60, 290, 150 + i * 60, 430, 3)})),
    {color: '2f5233', shape: areaBelow(x => 470 - 14 * Math.sin(x / 70 + 1))},
];

/** Pictures of 840 by 560 pixels. */
const PICTURES: Record<string, readonly Layer[]> = {
    'greenhouse-at-dawn.png': DAWN,
    'offline-mode.png': [
        {color: 'dfe8f7', to: 'f5f7fb', shape: background},
        ...phone(130, '1c58d9', 4),
        ...phone(470, '0d6e6e', 3),
    ],
    'moisture-week.png': [
        {color: 'ffffff', shape: background},
        ...[120, 190, 260, 330, 400, 470].map(y => ({color: 'dfe3ea', shape: line(70, y, 790, y, 1.5)})),
        ...bars([210, 236, 180, 142, 118, 96, 300, 288, 251, 220, 184], '3d8f7c'),
        {color: 'cc8f00', shape: line(70, 330, 790, 330, 3)},
    ],
    'sprig-3.png': [
        {color: 'f3ead8', to: 'd8c9a8', shape: background},
        {color: '6b4a32', shape: areaBelow(() => 430)},
        {color: '000000', shape: ellipse(420, 436, 120, 16), opacity: 0.2},
        {color: 'c9ced6', shape: line(420, 400, 420, 540, 16)},
        {color: 'fbfbf9', shape: box(350, 150, 140, 270, 62)},
        {color: '1c58d9', shape: circle(420, 226, 16)},
        {color: '3d7a2e', shape: ellipse(454, 320, 34, 18)},
        {color: '57a041', shape: ellipse(390, 344, 30, 16)},
        {color: '3d7a2e', shape: line(420, 310, 420, 384, 6)},
    ],
    'first-tomatoes.png': [
        {color: 'cfe5c4', to: '8fbf85', shape: background},
        {color: '2f5233', shape: line(0, 90, 840, 40, 14)},
        ...tomato(210, 260, 92),
        ...tomato(420, 330, 110),
        ...tomato(640, 230, 84),
    ],
    'mochi.png': [
        {color: 'f3d9df', to: 'e6def5', shape: background},
        {color: '8d9bb5', shape: areaBelow(() => 440)},
        {color: '3a3632', shape: ellipse(420, 470, 190, 150)},
        {color: '3a3632', shape: line(318, 150, 350, 240, 54)},
        {color: '3a3632', shape: line(522, 150, 490, 240, 54)},
        {color: '3a3632', shape: ellipse(420, 270, 136, 112)},
        {color: 'f2d36b', shape: ellipse(368, 262, 24, 28)},
        {color: 'f2d36b', shape: ellipse(472, 262, 24, 28)},
        {color: '16130f', shape: ellipse(368, 262, 7, 24)},
        {color: '16130f', shape: ellipse(472, 262, 7, 24)},
        {color: 'd98c8c', shape: ellipse(420, 306, 12, 8)},
        ...[-1, 1].flatMap(side =>
            [-10, 4, 18].map(dy => ({
                color: 'ffffff',
                shape: line(420 + side * 40, 316, 420 + side * 150, 308 + dy * 1.6, 2.5),
                opacity: 0.7,
            })),
        ),
    ],
    'new-office.png': [
        {color: 'f5f7fb', shape: background},
        {color: '3f4350', shape: box(80, 60, 680, 440, 4)},
        {color: 'ffffff', shape: box(88, 68, 400, 250)},
        {color: 'e6f0e6', shape: box(496, 68, 256, 170)},
        {color: 'fdf0d5', shape: box(496, 246, 256, 246)},
        {color: 'dfe8f7', shape: box(88, 326, 400, 166)},
        ...[0, 1, 2, 3, 4, 5].map(i => ({
            color: 'b58b5a',
            shape: box(120 + (i % 3) * 120, 100 + Math.floor(i / 3) * 110, 84, 52, 6),
        })),
        {color: 'b58b5a', shape: ellipse(290, 408, 110, 44)},
        {color: '3d7a2e', shape: circle(716, 104, 20)},
        {color: '3d7a2e', shape: circle(716, 456, 20)},
        {color: 'b58b5a', shape: box(530, 300, 60, 150, 8)},
    ],
    'lake-loop.png': [
        {color: 'bfe0f2', to: 'f6efe0', shape: background},
        {color: '8fa9c4', shape: areaBelow(x => 250 - 90 * Math.abs(Math.sin(x / 130)))},
        {color: '5f8f6b', shape: areaBelow(x => 320 - 24 * Math.sin(x / 60))},
        {color: '4f8fb8', to: '2c6a94', shape: ellipse(470, 440, 330, 92)},
        {color: 'ffffff', shape: line(330, 420, 470, 420, 3), opacity: 0.6},
        {color: 'ffffff', shape: line(460, 456, 640, 456, 3), opacity: 0.6},
    ],
};

/**
 * A picture before it is encoded. Shapes use the coordinates of `width` and `height`, whatever the
 * scale: 840 by 560 with a scale of 4 is still drawn with 840 by 560 in mind and comes out as 3360
 * by 2240.
 */
interface Drawing {
    width: number;
    height: number;
    /** The factor by which the finished picture is enlarged. */
    scale?: number;
    /**
     * Read-only because drawings may share one list, as the two dawn pictures do.
     */
    layers: readonly Layer[];
}

/**
 * `top` is the centre of the flower, not its upper edge, which lies 64 higher. The stem always
 * ends at y = 1200, so a smaller `top` gives a longer stem: 800 pixels for a `top` of 400. The
 * soil starts at 1180 and has to come after the tulips in the list, since it hides the ends of the
 * stems.
 */
const tulip = (x: number, top: number, color: string): Layer[] => [
    {color: '3d7a2e', shape: line(x, top, x, 1200, 12)},
    {color: '57a041', shape: ellipse(x + 34, top + 260, 16, 110)},
    {color, shape: ellipse(x, top, 46, 64)},
    {color: 'ffffff', shape: ellipse(x - 16, top - 18, 8, 26), opacity: 0.4},
];

/** Pictures that are difficult to show in lists and galleries: very high, wide, small or large ones. */
const ODD_SIZES: Record<string, Drawing> = {
    'tulips.jpg': {
        width: 900,
        height: 1350,
        layers: [
            {color: 'fdf0d5', to: 'f3d9df', shape: background},
            ...tulip(230, 560, 'd24b4e'),
            ...tulip(450, 400, 'f2b441'),
            ...tulip(680, 620, '7a3e9d'),
            {color: '6b4a32', shape: areaBelow(() => 1180)},
        ],
    },
    'valley-panorama.jpg': {
        width: 3600,
        height: 640,
        layers: [
            {color: 'bfe0f2', to: 'f6efe0', shape: background},
            {color: 'fff1d0', shape: circle(2900, 150, 70)},
            {color: '8fa9c4', shape: areaBelow(x => 300 - 120 * Math.abs(Math.sin(x / 300)))},
            {color: '7d9b76', shape: areaBelow(x => 400 - 50 * Math.sin(x / 210))},
            {color: '4e7a51', shape: areaBelow(x => 500 - 34 * Math.sin(x / 130 + 2))},
            ...Array.from(
                {length: 18},
                (_, i): Layer => ({
                    color: 'e9f5f2',
                    shape: box(160 + i * 190, 470 + (i % 3) * 16, 120, 50, 10),
                    opacity: 0.9,
                }),
            ),
        ],
    },
    'all-sensors.png': {
        width: 360,
        height: 2800,
        layers: [
            {color: 'ffffff', shape: background},
            ...Array.from({length: 34}, (_, i): Layer[] => [
                {color: 'eef2f7', shape: box(16, 20 + i * 81, 328, 68, 10)},
                {color: i % 5 === 3 ? 'd24b4e' : '57a041', shape: circle(52, 54 + i * 81, 14)},
                {color: '3f4350', shape: box(84, 38 + i * 81, 120 + ((i * 37) % 90), 10, 5), opacity: 0.7},
                {color: '3f4350', shape: box(84, 60 + i * 81, 80 + ((i * 53) % 70), 8, 4), opacity: 0.35},
            ]).flat(),
        ],
    },
    'light-on.png': {
        width: 32,
        height: 32,
        layers: [
            {color: 'f5f7fb', shape: background},
            {color: '57a041', shape: circle(16, 16, 10)},
        ],
    },
    'dawn-for-print.jpg': {width: 840, height: 560, scale: 4, layers: DAWN},
};

/**
 * Adds the common size to the plain pictures and takes the others as they are. A name that occurs
 * in both tables would keep the drawing from `ODD_SIZES`, because a map lets the later entry win.
 */
const drawings = new Map<string, Drawing>([
    ...Object.entries(PICTURES).map(([name, layers]): [string, Drawing] => [name, {width: 840, height: 560, layers}]),
    ...Object.entries(ODD_SIZES),
]);

/** Draws a picture and encodes it. Enlarging the finished picture is much faster than drawing a large one. */
async function encode(name: string, {width, height, layers, scale = 1}: Drawing): Promise<Uint8Array> {
    // The layers become a finished bitmap here, so the resizing below works on pixels and not on
    // shapes. PNG loses nothing, so a JPEG is compressed with loss only once, at the end.
    const drawn = await paint(width, height, layers).png().toBuffer();
    // Only the width is given, and sharp derives the height from the proportions: 840 * 4 = 3360
    // leads to 2240. With the default scale of 1 the size stays the same.
    const picture = sharp(drawn).resize(width * scale);
    // The file name decides the format. Any name that does not end in ".png" gives a JPEG, which
    // is why the GIF is made by a function of its own.
    return (name.endsWith('.png') ? picture.png() : picture.jpeg()).toBuffer();
}

/**
 * Sets both the number of frames and the number of delays, which have to match. At 90 milliseconds
 * each, 24 frames last 2.16 seconds.
 */
const FRAME_COUNT = 24;

/** Draws an animation of a growing seedling. */
async function drawSeedling(): Promise<Uint8Array> {
    // Starts drawing each frame without waiting for the one before, so `frames` holds promises. No
    // frame depends on another; each follows from its index alone.
    const frames = Array.from({length: FRAME_COUNT}, (_, i) => {
        // Grows from 0.3 * 170 = 51 pixels to the full 170. Frame 12 reaches about 164, and from
        // frame 13 on `Math.min` holds the height, so the last eleven frames only sway.
        const height = Math.min(0.3 + i / 18, 1) * 170;
        // y counts downwards, so a taller plant has a smaller `top`: 199 at first, 80 when grown.
        // The foot at 250 lies behind the rim of the pot, which is drawn after the stem.
        const top = 250 - height;
        // Moves the tip up to 10 pixels to either side while the foot stays in place. One swing
        // takes about 12.6 frames.
        const sway = Math.sin(i / 2) * 10;
        // Half the length of a leaf. Each leaf is centred this far from the tip, so its inner end
        // touches the stem at any height.
        const leaf = height / 4;
        return paint(360, 320, [
            {color: 'dfe8f7', to: 'f6efe0', shape: background},
            {color: '57a041', shape: line(180, 250, 180 + sway, top, 8)},
            {color: '3d7a2e', shape: ellipse(180 + sway - leaf, top, leaf, leaf / 2)},
            {color: '57a041', shape: ellipse(180 + sway + leaf, top - 8, leaf, leaf / 2)},
            {color: 'b5462f', shape: box(110, 240, 140, 70, 12)},
            {color: '8a3a26', shape: box(100, 232, 160, 22, 8)},
        ])
            .png()
            .toBuffer();
    });
    const delay = Array.from({length: FRAME_COUNT}, () => 90);
    // `Promise.all` keeps the order of the frames, whichever is finished first, and rejects if one
    // of them fails. `join` with `animated` makes the images the frames of one animation instead
    // of tiles in a grid, and a `loop` of 0 repeats it endlessly.
    return sharp(await Promise.all(frames), {join: {animated: true}})
        .gif({loop: 0, delay})
        .toBuffer();
}

/** Draws the pictures that conversations can attach, by file name. */
export const drawPictures = (): Array<[name: string, content: Promise<Uint8Array>]> => [
    ...Array.from(drawings, ([name, drawing]): [string, Promise<Uint8Array>] => [name, encode(name, drawing)]),
    ['growing.gif', drawSeedling()],
];
