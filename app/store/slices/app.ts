import {slice} from '../slice';
import type {AppState} from '../types/state';

/** Which version of the app runs; set only when the stored tree is restored. */
export const app = slice<AppState>({build: '', version: ''}, {});
