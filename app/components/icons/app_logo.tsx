import type {SVGProps} from 'react';

const CORAL = '#f26052';
const TEAL = '#03738c';
const GOLD = '#f2b441';

/** A speech bubble in the shape of a bird: the beak, the feathers from the outside to the inside, and the eye. */
const SHAPES: ReadonlyArray<readonly [color: string, outline: string]> = [
    [CORAL, 'M296 148 392 186H296Z'],
    [CORAL, 'M296 195H372L296 235Z'],
    [TEAL, 'M10 350V200A150 150 0 1 1 160 350Z'],
    [GOLD, 'M42.7 321.7V189.7A132 132 0 1 1 174.7 321.7Z'],
    [TEAL, 'M64.6 302.8V182.8A120 120 0 1 1 184.6 302.8Z'],
    [GOLD, 'M91.9 279.2V174.2A105 105 0 1 1 196.9 279.2Z'],
    [TEAL, 'M111 262.7V168.2A94.5 94.5 0 1 1 205.5 262.7Z'],
    [GOLD, 'M135.5 241.4V160.4A81 81 0 1 1 216.5 241.4Z'],
    [TEAL, 'M151.9 227.3V155.3A72 72 0 1 1 223.9 227.3Z'],
    ['#fff', 'M254 154A14 14 0 1 1 226 154A14 14 0 1 1 254 154Z'],
];

export const AppLogo = (props: SVGProps<SVGSVGElement>) => (
    <svg viewBox="0 0 400 400" aria-hidden {...props}>
        {SHAPES.map(([color, outline]) => (
            <path key={outline} fill={color} d={outline} />
        ))}
    </svg>
);
