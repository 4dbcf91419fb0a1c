/*
 * Checks how one style object becomes a list of CSS rules, including their order.
 */
import {expect, test} from 'vitest';
import {rulesOf} from './css';

// `8` gains `px`, but `0.5`, `0` and the variable's `3` do not. The inner `&` stands for
// `.a:active`, the selector made by its parent.
test('a style becomes rules with units, nested selectors and queries', () => {
    expect(
        rulesOf('.a', {
            padding: 8,
            opacity: 0.5,
            lineHeight: '20px',
            '--gap': 3,
            margin: 0,
            color: undefined,
            '&:active': {color: 'red', '& > b': {fontWeight: 600}},
            '@media (min-width: 600px)': {padding: 16},
        }),
    ).toEqual([
        '.a{padding:8px;opacity:0.5;line-height:20px;--gap:3;margin:0;}',
        '.a:active{color:red;}',
        '.a:active > b{font-weight:600;}',
        '@media (min-width: 600px){.a{padding:16px;}}',
    ]);
});
