import {getComponents} from '@/utils/colors';

/** Multiplies the opacity of a colour by a factor. */
export function changeOpacity(color: string, factor: number): string {
    const {red, green, blue, alpha} = getComponents(color);
    return `rgba(${red},${green},${blue},${alpha * factor})`;
}
