/*
 * Runs the calls reducer over a sequence of server events, from its own initial state, and
 * compares the stored calls.
 */
import {expect, it} from 'vitest';
import type {CallsState} from '@/store/state';
import type {Action} from '../actions';
import {calls} from './calls';

const run = (...actions: Action[]) => actions.reduce<CallsState | undefined>(calls, undefined) as CallsState;

const started = {channelId: 'c', startTime: 1, threadId: 't', participants: {}};
const start: Action = {type: 'RECEIVED_CALL_STARTED', data: started};
const join = (channelId: string, userId: string): Action => ({type: 'RECEIVED_JOINED_CALL', data: {channelId, userId}});

it('ends a call when the last participant leaves, and ignores events without a call', () => {
    // Joining `elsewhere` must not create a call there, and `stranger` is no participant, so
    // `screenOn` stays unset. After `v` leaves, only `u` remains, who joined muted and was then
    // unmuted.
    const one = run(
        start,
        join('c', 'u'),
        join('c', 'v'),
        join('elsewhere', 'u'),
        {type: 'RECEIVED_UNMUTE_USER_CALL', data: {channelId: 'c', userId: 'u'}},
        {type: 'RECEIVED_CHANNEL_CALL_SCREEN_ON', data: {channelId: 'c', userId: 'stranger'}},
        {type: 'RECEIVED_LEFT_CALL', data: {channelId: 'c', userId: 'v'}},
    );
    expect(one.calls).toEqual({c: {...started, participants: {u: {id: 'u', muted: false}}}});
    expect(calls(one, {type: 'RECEIVED_LEFT_CALL', data: {channelId: 'c', userId: 'u'}}).calls).toEqual({});
    // Leaving the channel drops the call even though `u` is still in it.
    expect(calls(one, {type: 'LEAVE_CHANNEL', data: {id: 'c', type: 'O'}}).calls).toEqual({});
});
