/*
 * Describes three square emojis as lists of coloured shapes and paints each when `drawEmojis` is
 * called, which returns the pictures paired with their names.
 */
import {box, circle, ellipse, everywhere, type Layer, line, paint} from './paint';

const SIZE = 96;

/**
 * The stem stands at x 48, the middle of the 96 wide picture, with a leaf on either side. It has
 * no background of its own, so `sprig` puts one before it.
 */
const LEAF: readonly Layer[] = [
    {color: '3d7a2e', shape: line(48, 40, 48, 84, 7)},
    {color: '57a041', shape: ellipse(30, 40, 20, 12)},
    {color: '3d7a2e', shape: ellipse(66, 30, 22, 13)},
];

const EMOJIS: Record<string, readonly Layer[]> = {
    sprig: [{color: 'fbfbf9', shape: everywhere}, ...LEAF],
    ship_it: [
        {color: 'bfe0f2', shape: everywhere},
        {color: '4f8fb8', shape: box(0, 66, 96, 30)},
        {color: 'b5462f', shape: box(16, 50, 64, 20, 8)},
        {color: 'ffffff', shape: box(34, 30, 26, 20, 3)},
        {color: '1b1d22', shape: box(48, 14, 8, 18, 2)},
    ],
    thirsty: [
        {color: 'f7e6cf', shape: everywhere},
        {color: '4f8fb8', shape: circle(48, 60, 23)},
        {color: '4f8fb8', shape: ellipse(48, 42, 13, 30)},
    ],
};

export const drawEmojis = (): Array<[name: string, picture: Uint8Array]> =>
    Object.entries(EMOJIS).map(([name, layers]) => [name, paint(SIZE, SIZE, layers)]);
