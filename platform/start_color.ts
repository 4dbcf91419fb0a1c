import {getItem, setItem} from './app_storage';
import {colorStatusBar} from './status_bar';

/* The colour that the page has at the start until the first screen appears. */

const START_COLOR = 'start_color';

/** Stores the colour for the next start. Ignores a failure. */
export const saveStartColor = (color: string): Promise<void> => setItem(START_COLOR, color).catch(() => undefined);

/** Shows the stored colour, if any, in place of the one in index.html. */
export async function showStartColor(): Promise<void> {
    const color = await getItem(START_COLOR).catch(() => null);
    if (color) {
        document.documentElement.style.backgroundColor = color;
        colorStatusBar(color);
    }
}
