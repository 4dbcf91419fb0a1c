import {latinise} from '@/utils/accents';
import * as channels from './channels';

/** The name for a channel's address that its display name suggests, its accented letters written plainly. */
export const cleanUpUrlable = (displayName: string): string => channels.cleanUpUrlable(latinise(displayName));
