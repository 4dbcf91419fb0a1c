import {type AnyFile, sortFileInfos} from '@/model/files/files';
import {createIdsSelector} from '@/store/selectors/create_selector';
import {getCurrentUserLocale} from '@/store/selectors/settings/i18n';
import type {GlobalState} from '@/store/state';

export const getFilePublicLink = (state: GlobalState) => state.entities.files.filePublicLink;

/** Creates a selector for the stored files of a post, the oldest upload first. */
export const makeGetFilesForPost = () =>
    createIdsSelector(
        [
            (state: GlobalState) => state.entities.files.files,
            (state: GlobalState, postId: string) => state.entities.files.fileIdsByPostId.get(postId),
            (state: GlobalState) => getCurrentUserLocale(state),
        ],
        (files, ids = [], locale): AnyFile[] =>
            sortFileInfos(
                ids.flatMap(id => files.get(id) ?? []),
                locale,
            ),
    );
