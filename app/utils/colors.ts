export interface ColorComponents {
    red: number;
    green: number;
    blue: number;
    alpha: number;
}

const RGB = /^rgba?\((\d+),(\d+),(\d+)(?:,([\d.]+))?\)$/;

/**
 * Parses a colour in the form #rgb, #rrggbb, rgb() or rgba(), and ignores spaces. An invalid colour gives NaN values.
 */
export function getComponents(color: string): ColorComponents {
    const text = color.replace(/\s/g, '');
    const [, red, green, blue, alpha = '1'] = RGB.exec(text) ?? [];
    if (red && green && blue) {
        return {red: Number(red), green: Number(green), blue: Number(blue), alpha: Number.parseFloat(alpha)};
    }
    const digits = text.replace(/^#/, '');
    const hex = digits.length < 5 ? digits.replace(/./g, '$&$&') : digits;
    const part = (start: number) => Number.parseInt(hex.slice(start, start + 2), 16);
    return {red: part(0), green: part(2), blue: part(4), alpha: 1};
}

const rgba = ({red, green, blue, alpha}: ColorComponents) => `rgba(${red},${green},${blue},${alpha})`;

/** Mixes two colours. `ratio` is the share of the foreground. The hexadecimal form has no transparency. */
export function blendColors(background: string, foreground: string, ratio: number, asHex = false): string {
    const back = getComponents(background);
    const front = getComponents(foreground);
    const mix = (part: keyof ColorComponents) => (1 - ratio) * back[part] + ratio * front[part];
    const red = Math.floor(mix('red'));
    const green = Math.floor(mix('green'));
    const blue = Math.floor(mix('blue'));
    return asHex
        ? `#${[red, green, blue].map(part => part.toString(16).padStart(2, '0')).join('')}`
        : rgba({red, green, blue, alpha: mix('alpha')});
}

/** Whether dark text is more readable on a colour than light text. */
export function isLight(color: string): boolean {
    const {red, green, blue} = getComponents(color);
    // To the eye, green is much brighter than blue.
    return 299 * red + 587 * green + 114 * blue >= 128_000;
}

/** Returns the hue in degrees. Greys have 0. */
export function hexToHue(color: string): number {
    const {red, green, blue} = getComponents(color);
    const max = Math.max(red, green, blue);
    const delta = max - Math.min(red, green, blue);
    if (delta === 0) {
        return 0;
    }
    let sixths = (red - green) / delta + 4;
    if (max === red) {
        sixths = (green - blue) / delta;
    } else if (max === green) {
        sixths = (blue - red) / delta + 2;
    }
    return (Math.round(sixths * 60) + 360) % 360;
}
