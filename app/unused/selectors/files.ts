/*
 * Reads the one public file link that the state holds.
 */
import type {GlobalState} from '@/store/state';

export const getFilePublicLink = (state: GlobalState) => state.entities.files.filePublicLink;
