import type {FilesState} from '@/store/state';
import {combine, slice} from '../slice';
import {fileIdsByPostId, files as filesById} from './files/files';

export const files = combine<FilesState>({
    files: filesById,
    fileIdsByPostId,
    filePublicLink: slice({link: ''}, {RECEIVED_FILE_PUBLIC_LINK: (_link, {data}) => data}),
});
