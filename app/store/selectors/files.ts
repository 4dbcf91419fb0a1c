import type {AnyFile} from '@/model/files/files';
import {createIdsSelector} from '@/store/selectors/create_selector';
import {getPost} from '@/store/selectors/posts/posts';
import type {GlobalState} from '@/store/state';

/**
 * Creates a selector for the stored files of a post in the order that the author chose. Uploads run in parallel, so their
 * times say nothing.
 */
export const makeGetFilesForPost = () =>
    createIdsSelector(
        [
            (state: GlobalState) => state.entities.files.files,
            (state: GlobalState, postId: string) => state.entities.files.fileIdsByPostId.get(postId),
            (state: GlobalState, postId: string) => getPost(state, postId)?.file_ids,
        ],
        (files, ids = [], chosen = []): AnyFile[] =>
            ids.toSorted((a, b) => chosen.indexOf(a) - chosen.indexOf(b)).flatMap(id => files.get(id) ?? []),
    );
