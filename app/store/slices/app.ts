import type {AppState} from '@/store/state';
import {slice} from '../slice';

/** The version of the running app. No action changes it, because it is set when the stored state is restored. */
export const app = slice<AppState>({build: '', version: ''}, {});
