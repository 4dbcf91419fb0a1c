/*
 * Keeps file records by id and, apart from them, the ordered file ids of each post. A received
 * post feeds both maps from its metadata, and a deleted or removed post clears its entries from
 * both. Uploaded files enter only the records, as they have no post id yet.
 */
import type {FileInfoRecord} from '@/model/files/types';
import {type ImmutableMap, immutableMap} from '@/utils/immutable_map';
import {byId, sameContent} from '@/utils/records';
import {slice} from '../../slice';
import {onReceivedPosts} from '../posts/handlers';

type Files = ImmutableMap<FileInfoRecord>;

/**
 * Replaces records that are already stored. The handler for posts therefore filters out known ids
 * before it calls this.
 */
const storeFiles = (files: Files, received: FileInfoRecord[]): Files =>
    files.withMutations(next => {
        for (const file of received) {
            next.set(file.id, file);
        }
    });

/**
 * Finds the files through the post in the action, so a post without file_ids leaves the records
 * alone.
 */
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

const storeIds = (fileIds: FileIds, postId: string, received: FileInfoRecord[]): FileIds => {
    const ids = received.map(byId);
    // Hands back the same map when the ids are unchanged, so that receiving a post again doesn't
    // count as a change.
    return sameContent(fileIds.get(postId), ids) ? fileIds : fileIds.set(postId, ids);
};

const forgetPost = (fileIds: FileIds, {data}: {data: {id: string}}): FileIds => fileIds.delete(data.id);

/**
 * A post whose metadata has no file list keeps the ids stored for it, whereas an empty list
 * replaces them.
 */
export const fileIdsByPostId = slice<FileIds>(immutableMap(), {
    RECEIVED_FILES_FOR_POST: (state, {data, postId}) => storeIds(state, postId, data),
    ...onReceivedPosts((state, posts) =>
        posts.reduce((next, {id, metadata}) => (metadata?.files ? storeIds(next, id, metadata.files) : next), state),
    ),
    POST_DELETED: forgetPost,
    POST_REMOVED: forgetPost,
});
