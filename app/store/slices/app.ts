import type {AppState} from '@/store/state';
import {slice} from '../slice';

/** The version of the running app. No action changes it: only the restore of the stored tree sets it. */
export const app = slice<AppState>({build: '', version: ''}, {});
