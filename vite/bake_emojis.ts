import type {Plugin} from 'vite';
import {EMOJI_DATA} from '../app/model/emojis/emoji_data.ts';

/** Puts the finished list of emoji in place of the module that makes it from a file ten times its size. */
export const bakeEmojis: Plugin = {
    name: 'bake-emojis',
    transform: {
        filter: {id: /\/app\/model\/emojis\/emoji_data\.ts$/},
        handler: () => ({
            code: `export const EMOJI_DATA = JSON.parse(${JSON.stringify(JSON.stringify(EMOJI_DATA))});`,
            map: null,
        }),
    },
};
