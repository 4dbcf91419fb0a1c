/*
 * Checks how the shapes treat good, incomplete and wrong parts of a response. The first table
 * lists answers that are read, repaired or filtered, and the second those that must throw a
 * `TypeError`. Both use the small `post` and `page` shapes, so nested records, lists and tables
 * are covered, too.
 */
import {expect, it} from 'vitest';
import {id, label, list, record, type Shape, table, text} from './shape';

interface Post {
    id: string;
    message: string;
}

const post = record<Post>({id, message: text});
const page = record<{order: string[]; posts: Record<string, Post>}>({order: list(id), posts: table(post)});
/**
 * No shape names `props`, so its null has to come through untouched.
 */
const hello = {id: 'a', message: 'Hello', props: null};

it.each<[string, Shape<unknown>, unknown, unknown]>([
    ['a valid record unchanged', post, hello, hello],
    ['a missing text as an empty one', post, {id: 'a'}, {id: 'a', message: ''}],
    ['a name without direction marks', label, '\u202eAda\u2069', 'Ada'],
    ['null as an empty list', list(post), null, []],
    ['missing lists and tables as empty ones', page, {}, {order: [], posts: {}}],
    ['the valid entries of a list', list(post), [null, hello, {message: 'Nobody'}, 7], [hello]],
    [
        'the valid entries of a table',
        page,
        {order: ['a'], posts: {a: hello, b: null}},
        {order: ['a'], posts: {a: hello}},
    ],
])('reads %s', (_, shape, answer, expected) => {
    expect(shape(answer)).toEqual(expected);
});

// Only entries inside a list or table are skipped when invalid. In the last row, the failure of
// `order` passes through `record` and rejects the whole page.
it.each<[string, Shape<unknown>, unknown]>([
    ['null', post, null],
    ['a record without its id', post, {message: 'Hello'}],
    ['a list in place of a record', post, []],
    ['a record in place of a list', list(post), {}],
    ['a number in place of a list', page, {order: 7}],
])('rejects %s', (_, shape, answer) => {
    // The call is wrapped in a function so that `expect` can catch the error.
    expect(() => shape(answer)).toThrow(TypeError);
});
