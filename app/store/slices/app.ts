import type {AppState} from '@/store/state';
import {slice} from '../slice';

/** The version of the running app. It has no actions: restoring or clearing the stored state sets it. */
export const app = slice<AppState>({build: '', version: ''}, {});
