/*
 * Runs `planSend` over a table of drafts and compares the whole plan it returns. Each row starts
 * from one shared context, in which a channel or group mention leads to a question, and overrides
 * just the fields its case depends on. The rows also fix the order of the checks: a reaction goes
 * ahead of the question about failed files, and channel mentions are settled before group
 * mentions.
 */
import {expect, it} from 'vitest';
import type {DraftFile} from '@/model/drafts';
import {planSend, type SendContext} from './plan_send';

const dev = {id: 'dev', name: 'dev', display_name: 'Dev'};

/**
 * Six members lead to a question and the five in a row below don't, so the two counts lie on
 * either side of `NOTIFY_ALL_MEMBERS`.
 */
const context: SendContext = {
    maxMessageLength: 20,
    isOutOfOffice: false,
    confirmsMentions: true,
    mayMentionChannel: true,
    memberCount: 6,
    groups: new Map([['@dev', dev]]),
};

const uploaded: DraftFile = {clientId: 'a', id: 'a'};
/**
 * Doesn't count as content, so alone it is refused, while with a text it leads to a question.
 */
const failed: DraftFile = {clientId: 'b', failed: true};
const loading: DraftFile = {clientId: 'c', loading: true};

it.each<[string, string, DraftFile[], Partial<SendContext>, object]>([
    ['refuses an empty message', ' \n', [], {}, {step: 'refuse'}],
    ['posts a message of the maximum length', ` ${'a'.repeat(20)} `, [], {}, {step: 'post'}],
    ['refuses a message that is too long', 'a'.repeat(21), [], {}, {step: 'refuse'}],
    ['posts a file without text', '', [uploaded], {}, {step: 'post'}],
    ['refuses while a file is uploading', 'Hi', [uploaded, loading], {}, {step: 'refuse'}],
    ['refuses a failed upload without text', '', [failed], {}, {step: 'refuse'}],
    ['asks about a failed upload', 'Hi', [uploaded, failed], {}, {step: 'ask_about_failed_files'}],
    ['adds a reaction', '+:Tada:', [failed], {}, {step: 'react', emojiName: 'tada'}],
    ['posts a text after an emoji code', '+:tada: !', [], {}, {step: 'post'}],
    ['posts an emoji code without a name', '+::', [], {}, {step: 'post'}],
    ['runs a command', '/away', [], {}, {step: 'run_command'}],
    ['posts a slash after a space', ' /away', [], {}, {step: 'post'}],
    [
        'asks before a status command ends the out-of-office replies',
        '/away now',
        [],
        {isOutOfOffice: true},
        {step: 'ask_to_leave_out_of_office', status: 'away'},
    ],
    ['runs other commands while out of office', '/Away', [], {isOutOfOffice: true}, {step: 'run_command'}],
    [
        'asks before it notifies the channel',
        '@all @here',
        [],
        {},
        {step: 'ask_to_notify_channel', memberCount: 6, onlyHere: false},
    ],
    [
        'asks before it notifies the online members',
        '@here',
        [],
        {},
        {step: 'ask_to_notify_channel', memberCount: 6, onlyHere: true},
    ],
    ['counts the members first if the count is unknown', '@all', [], {memberCount: undefined}, {step: 'count_members'}],
    ['posts a mention of a small channel', '@all @dev', [], {memberCount: 5}, {step: 'post'}],
    ['posts a mention if the server wants no confirmation', '@all', [], {confirmsMentions: false}, {step: 'post'}],
    [
        'posts a channel mention without the permission, which notifies nobody',
        '@all',
        [],
        {mayMentionChannel: false},
        {step: 'post'},
    ],
    ['asks before it notifies a group', '@dev', [], {}, {step: 'ask_to_notify_groups', groups: [dev]}],
    [
        'posts a group mention without the permission, which notifies nobody',
        '@dev',
        [],
        {groups: new Map()},
        {step: 'post'},
    ],
])('%s', (_, text, files, changes, plan) => {
    // The changes are spread last, so an explicit `memberCount: undefined` replaces the 6 and
    // leads to `count_members`.
    expect(planSend(text, files, {...context, ...changes})).toEqual(plan);
});
