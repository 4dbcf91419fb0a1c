import {latinise} from '@/utils/accents';
import * as channels from './channels';

/** Builds the name used in URLs from a display name. Replaces accented letters by plain ones. */
export const cleanUpUrlable = (displayName: string): string => channels.cleanUpUrlable(latinise(displayName));
