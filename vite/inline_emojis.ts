import type {Plugin} from 'vite';
import {EMOJI_DATA} from '../app/model/emojis/emoji_data.ts';
import {inProject} from './in_project.ts';

/** Replaces the emoji module by the list that it computes, because the source data is ten times larger. */
export const inlineEmojis: Plugin = {
    name: 'inline-emojis',
    transform: {
        filter: {id: inProject('app/model/emojis/emoji_data[.]ts$')},
        handler: () => ({
            code: `export const EMOJI_DATA = JSON.parse(${JSON.stringify(JSON.stringify(EMOJI_DATA))});`,
            map: null,
        }),
    },
};
