import {type AnyFile, sortFileInfos} from '@/model/files/files';
import type {FileInfoRecord} from '@/model/files/types';
import {createTableSelector} from '@/store/selectors/memoize/create';
import {getCurrentUserLocale} from '@/store/selectors/settings/i18n';
import type {GlobalState} from '@/store/state';
import type {Lookup} from '@/utils/immutable_map';

export const makeGetFilesForPost = () =>
    createTableSelector(
        [
            (state: GlobalState) => state.entities.files.files,
            (state: GlobalState, postId: string) => state.entities.files.fileIdsByPostId.get(postId),
            (state: GlobalState) => getCurrentUserLocale(state),
        ],
        (files: Lookup<FileInfoRecord>, ids: string[] = [], locale): AnyFile[] =>
            sortFileInfos(
                ids.flatMap(id => files.get(id) ?? []),
                locale,
            ),
    );
