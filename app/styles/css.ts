import type {CSSProperties} from 'react';

/** One rule: plain properties, and nested ones under a selector such as "&:active" or a query such as "@media …". */
export type Style = CSSProperties & {
    [nested: `${string}&${string}` | `@${string}`]: Style;
    [variable: `--${string}`]: string | number;
};

/** Line heights count pixels, as font sizes do. */
const UNITLESS = new Set([
    'animationIterationCount',
    'aspectRatio',
    'flex',
    'flexGrow',
    'flexShrink',
    'fontWeight',
    'gridColumn',
    'gridRow',
    'lineClamp',
    'opacity',
    'order',
    'scale',
    'WebkitLineClamp',
    'zIndex',
    'zoom',
]);

const kebab = (name: string) => name.replace(/[A-Z]/g, letter => `-${letter.toLowerCase()}`);

const valueText = (name: string, value: unknown) =>
    typeof value === 'number' && value !== 0 && !UNITLESS.has(name) && !name.startsWith('--') ? `${value}px` : value;

/** The CSS rules that a style makes under a selector. */
export function rulesOf(selector: string, style: Style): string[] {
    const rules: string[] = [];
    // What scrolls up and down leaves a finger that moves to the side to the screen around it.
    let own = style.overflowY && !style.overflowX ? 'touch-action:pan-y pinch-zoom;' : '';
    for (const [name, value] of Object.entries(style)) {
        if (value === undefined || value === null) {
            continue;
        }
        if (name.startsWith('@')) {
            rules.push(`${name}{${rulesOf(selector, value as Style).join('')}}`);
        } else if (name.includes('&')) {
            rules.push(...rulesOf(name.replaceAll('&', selector), value as Style));
        } else {
            own += `${kebab(name)}:${valueText(name, value)};`;
        }
    }
    return own ? [`${selector}{${own}}`, ...rules] : rules;
}
