import {expect, it} from 'vitest';
import {id, list, record, type Shape, table, text} from './shape';

interface Post {
    id: string;
    message: string;
}

const post = record<Post>({id, message: text});
const page = record<{order: string[]; posts: Record<string, Post>}>({order: list(id), posts: table(post)});
const hello = {id: 'a', message: 'Hello', props: null};

it.each<[string, Shape<unknown>, unknown, unknown]>([
    ['a record as it is', post, hello, hello],
    ['what was left out', post, {id: 'a'}, {id: 'a', message: ''}],
    ['an empty list', list(post), null, []],
    ['a page without anything', page, {}, {order: [], posts: {}}],
    ['what is whole among damaged entries', list(post), [null, hello, {message: 'Nobody'}, 7], [hello]],
    ['the same of a table', page, {order: ['a'], posts: {a: hello, b: null}}, {order: ['a'], posts: {a: hello}}],
])('reads %s', (_, shape, answer, expected) => {
    expect(shape(answer)).toEqual(expected);
});

it.each<[string, Shape<unknown>, unknown]>([
    ['nothing', post, null],
    ['a record without its id', post, {message: 'Hello'}],
    ['a list in place of a record', post, []],
    ['a record in place of a list', list(post), {}],
    ['a number in place of a part', page, {order: 7}],
])('refuses %s', (_, shape, answer) => {
    expect(() => shape(answer)).toThrow(TypeError);
});
