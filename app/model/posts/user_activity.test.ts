/*
 * Checks the summary of user-activity posts against one mixed list, newest first, and against no
 * list at all.
 */
import {expect, it} from 'vitest';
import type {PostRecord} from './types';
import {combineUserActivitySystemPost} from './user_activity';

/**
 * The cast hides the fields left out here; the summary reads only the type, the user and the
 * props.
 */
const post = (type: string, user_id: string, props = {}) => ({type: `system_${type}`, user_id, props}) as PostRecord;

it('summarises who joined, left, was added and was removed', () => {
    const activity = combineUserActivitySystemPost([
        post('leave_channel', 'ann'),
        post('add_to_channel', 'bob', {addedUserId: 'cleo', addedUsername: 'cleo'}),
        post('join_channel', 'dan'),
        post('add_to_channel', 'eve', {addedUserId: 'fay'}),
        post('add_to_channel', 'bob', {addedUsername: 'gil'}),
        post('add_to_channel', 'bob', {addedUserId: 'cleo'}),
        post('join_channel', 'ann'),
        post('remove_from_team', 'hal', {removedUserId: 'ida'}),
    ]);
    // Bob's three posts share a type and an actor, so they make one entry, with cleo once and the
    // username gil before the ids. Eve's addition stays separate and follows Bob's, because the
    // sort keeps entries of equal priority in the order of their first post.
    expect(activity).toEqual({
        allUserIds: ['ann', 'cleo', 'bob', 'dan', 'fay', 'eve', 'hal'],
        allUsernames: ['gil'],
        messageData: [
            {postType: 'system_remove_from_team', userIds: ['hal']},
            {postType: 'system_join_channel', userIds: ['dan', 'ann']},
            {postType: 'system_add_to_channel', userIds: ['gil', 'cleo'], actorId: 'bob'},
            {postType: 'system_add_to_channel', userIds: ['fay'], actorId: 'eve'},
            {postType: 'system_leave_channel', userIds: ['ann']},
        ],
    });
    expect(combineUserActivitySystemPost()).toBeUndefined();
});
