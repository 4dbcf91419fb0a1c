/*
 * Checks that partial or failed server responses don't wipe what the general state already holds.
 */
import {expect, it} from 'vitest';
import {general} from './general';

it('keeps settings and policies that a response leaves out', () => {
    const policies = {global: {message_deletion_enabled: true, message_retention_cutoff: 1}};
    const stored = general(general(undefined, {type: 'CLIENT_CONFIG_RECEIVED', data: {A: '1'}}), {
        type: 'RECEIVED_DATA_RETENTION_POLICY',
        data: policies,
    });
    // The login brings only setting B, and the second policy response has an error but no data.
    const later = general(general(stored, {type: 'LOGIN', data: {url: 'https://chat.example', config: {B: '2'}}}), {
        type: 'RECEIVED_DATA_RETENTION_POLICY',
        error: new Error('offline'),
    });
    expect(later).toMatchObject({
        config: {A: '1', B: '2'},
        credentials: {url: 'https://chat.example'},
        dataRetention: {policies, lastCleanUpAt: null},
    });
    // Merging a setting that is already stored must return the same state object.
    expect(general(later, {type: 'CLIENT_CONFIG_RECEIVED', data: {A: '1'}})).toBe(later);
});
