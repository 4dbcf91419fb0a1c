/*
 * Follows one post's files from upload through the post's arrival to its deletion, in both maps.
 */
import {expect, it} from 'vitest';
import type {FileInfoRecord} from '@/model/files/types';
import type {PostRecord} from '@/model/posts/types';
import type {Action} from '../actions';
import {files} from './files';

const file = (id: string, name = id) => ({id, name}) as FileInfoRecord;

it("keeps a post's files for as long as the post", () => {
    // The metadata lists b before a, unlike file_ids, and gives b another name.
    const post = {id: 'p', file_ids: ['a', 'b'], metadata: {files: [file('b', 'other'), file('a')]}} as PostRecord;
    const uploaded: Action = {type: 'RECEIVED_FILES_FOR_POST', postId: 'p', data: [file('b')]};
    const received = files(files(undefined, uploaded), {type: 'RECEIVED_POST', data: post});
    // The uploaded b keeps its name, and the ids below follow the metadata's order.
    expect(received.files.toJSON()).toEqual({a: file('a'), b: file('b')});
    expect(received.fileIdsByPostId.toJSON()).toEqual({p: ['b', 'a']});

    const {files: left, fileIdsByPostId} = files(received, {type: 'POST_DELETED', data: post});
    expect([left.size, fileIdsByPostId.size]).toEqual([0, 0]);
});
