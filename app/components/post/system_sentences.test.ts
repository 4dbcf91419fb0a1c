/*
 * Checks which message id and values `getSystemSentence` picks from a post's type, its props and
 * the author's name. The table covers the choice of the id, including posts that lack a needed
 * value and get undefined, and the second test covers the values. Neither formats the final text.
 */
import {expect, it} from 'vitest';
import {getSystemSentence} from './system_sentences';

/**
 * One object serves three types, since the type decides which `old_` and `new_` pair is read.
 */
const OLD = {old_header: 'a', old_purpose: 'a', old_displayname: 'a'};
const NEW = {new_header: 'b', new_purpose: 'b', new_displayname: 'b'};

it.each<[string, string, object, string | undefined]>([
    ['header_change', 'ann', {...OLD, ...NEW}, 'header_message_and_forget.updated_from'],
    ['header_change', 'ann', NEW, 'header_message_and_forget.updated_to'],
    ['header_change', 'ann', OLD, 'header_message_and_forget.removed'],
    ['header_change', 'ann', {}, undefined],
    ['header_change', '', NEW, undefined],
    ['purpose_change', 'ann', OLD, 'purpose_message.removed'],
    ['displayname_change', 'ann', {...OLD, ...NEW}, 'displayname_message_and_forget.updated_from'],
    ['channel_deleted', '', {}, 'channel_archived_message'],
    ['channel_restored', '', {}, undefined],
    ['guest_join_channel', '', {username: 'gil'}, 'guest_join_channel.post_and_forget'],
    ['add_guest_to_chan', '', {username: 'ann'}, undefined],
])('describes system_%s by "%s" with %j as %s', (type, author, props, id) => {
    const sentence = getSystemSentence({type: `system_${type}`, props: {...props}}, author);
    // Cuts the prefix off the id, so
    // `mobile.system_message.update_channel_purpose_message.removed` becomes
    // `purpose_message.removed`. Without a sentence the result stays undefined.
    expect(sentence?.id.replace(/^.*update_channel_|^(mobile\.system_message|api\.channel)\./, '')).toBe(id);
});

it('puts one @ before usernames and keeps old and new values unchanged', () => {
    const purpose = getSystemSentence({type: 'system_purpose_change', props: {...OLD, new_purpose: '*b*'}}, '@ann');
    expect(purpose).toMatchObject({isPlain: true, values: {username: '@ann', oldPurpose: 'a', newPurpose: '*b*'}});
    const guest = {type: 'system_add_guest_to_chan', props: {username: 'ann', addedUsername: 'gil'}};
    expect(getSystemSentence(guest, 'bob')?.values).toEqual({username: '@ann', addedUsername: '@gil'});
});
