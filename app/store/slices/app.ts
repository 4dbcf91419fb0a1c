import type {AppState} from '@/store/state';
import {slice} from '../slice';

/** Which version of the app runs; set only when the stored tree is restored. */
export const app = slice<AppState>({build: '', version: ''}, {});
