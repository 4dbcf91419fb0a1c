import {expect, it} from 'vitest';
import type {DraftFile} from '@/model/drafts';
import {planSend, type SendContext} from './plan_send';

const dev = {id: 'dev', name: 'dev', display_name: 'Dev'};

const context: SendContext = {
    maxMessageLength: 20,
    isOutOfOffice: false,
    asksFirst: true,
    mayMentionChannel: true,
    mayMentionGroups: true,
    memberCount: 6,
    groups: new Map([['@dev', dev]]),
};

const uploaded: DraftFile = {clientId: 'a', id: 'a'};
const failed: DraftFile = {clientId: 'b', failed: true};
const loading: DraftFile = {clientId: 'c', loading: true};

it.each<[string, string, DraftFile[], Partial<SendContext>, object]>([
    ['nothing', ' \n', [], {}, {step: 'refuse'}],
    ['as much as fits', ` ${'a'.repeat(20)} `, [], {}, {step: 'post'}],
    ['too much', 'a'.repeat(21), [], {}, {step: 'refuse'}],
    ['only a file', '', [uploaded], {}, {step: 'post'}],
    ['a file on its way', 'Hi', [uploaded, loading], {}, {step: 'refuse'}],
    ['a file that failed', 'Hi', [uploaded, failed], {}, {step: 'ask_about_failed_files'}],
    ['a reaction', '+:tada:', [failed], {}, {step: 'react', emojiName: 'tada'}],
    ['no reaction', '+:tada: !', [], {}, {step: 'post'}],
    ['a reaction without an emoji', '+::', [], {}, {step: 'post'}],
    ['a command', '/away', [], {}, {step: 'run_command'}],
    ['no command', ' /away', [], {}, {step: 'post'}],
    [
        'a status out of office',
        '/away now',
        [],
        {isOutOfOffice: true},
        {step: 'ask_to_leave_out_of_office', status: 'away'},
    ],
    ['another command then', '/Away', [], {isOutOfOffice: true}, {step: 'run_command'}],
    ['to all', '@all @here', [], {}, {step: 'ask_to_notify_channel', memberCount: 6, onlyHere: false}],
    ['to those here', '@here', [], {}, {step: 'ask_to_notify_channel', memberCount: 6, onlyHere: true}],
    ['to who knows how many', '@all', [], {memberCount: undefined}, {step: 'count_members'}],
    ['to a few', '@all @dev', [], {memberCount: 5}, {step: 'post'}],
    ['to all without asking', '@all', [], {asksFirst: false}, {step: 'post'}],
    ['to all without the right', '@all', [], {mayMentionChannel: false}, {step: 'post'}],
    ['to a group', '@dev', [], {}, {step: 'ask_to_notify_groups', groups: [dev]}],
    ['to a group without the right', '@dev', [], {mayMentionGroups: false}, {step: 'post'}],
])('%s', (_what, text, files, changes, plan) => {
    expect(planSend(text, files, {...context, ...changes})).toEqual(plan);
});
