import type {FileInfoRecord} from '@/model/files/types';
import {type ImmutableMap, immutableMap} from '@/utils/immutable_map';
import {byId, sameContent} from '@/utils/records';
import {slice} from '../../slice';
import {onReceivedPosts} from '../posts/handlers';

type Files = ImmutableMap<FileInfoRecord>;

const storeFiles = (files: Files, received: FileInfoRecord[]): Files =>
    files.withMutations(next => {
        for (const file of received) {
            next.set(file.id, file);
        }
    });

const forgetFiles = (files: Files, {data}: {data: {file_ids?: string[]}}): Files =>
    (data.file_ids ?? []).reduce((next, id) => next.delete(id), files);

export const filesById = slice<Files>(immutableMap(), {
    RECEIVED_UPLOAD_FILES: (state, {data}) => storeFiles(state, data),
    RECEIVED_FILES_FOR_POST: (state, {data}) => storeFiles(state, data),
    ...onReceivedPosts((state, posts) =>
        storeFiles(
            state,
            posts.flatMap(({metadata}) => metadata?.files?.filter(({id}) => !state.has(id)) ?? []),
        ),
    ),
    POST_DELETED: forgetFiles,
    POST_REMOVED: forgetFiles,
});

type FileIds = ImmutableMap<string[]>;

const storeIds = (fileIds: FileIds, postId: string, ids: string[]): FileIds =>
    sameContent(fileIds.get(postId), ids) ? fileIds : fileIds.set(postId, ids);

const forgetPost = (fileIds: FileIds, {data}: {data: {id: string}}): FileIds => fileIds.delete(data.id);

export const fileIdsByPostId = slice<FileIds>(immutableMap(), {
    RECEIVED_FILES_FOR_POST: (state, {data, postId}) => storeIds(state, postId, data.map(byId)),
    ...onReceivedPosts((state, posts) =>
        posts.reduce((next, {id, pending_post_id = '', metadata: {files} = {}}) => {
            // The server lists the files in the order of their uploads, the pending copy in the one that the author chose.
            const ids = next.get(pending_post_id) ?? files?.map(byId);
            return files && ids ? storeIds(next, id, ids) : next;
        }, state),
    ),
    POST_DELETED: forgetPost,
    POST_REMOVED: forgetPost,
});
