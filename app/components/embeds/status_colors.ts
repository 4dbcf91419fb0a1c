import {themeColor} from '@/styles/theme';

/** The colours that integrations can set by a name. */
const STATUS_COLORS = new Map([
    ['good', '#00c100'],
    ['warning', '#dede01'],
    ['danger', themeColor('errorTextColor')],
    ['default', themeColor('centerChannelColor')],
    ['primary', themeColor('buttonBg')],
    ['success', themeColor('onlineIndicator')],
]);

/** Returns the colour for a hex code or a name such as "good", or undefined for an unknown name. */
export const getCardColor = (color: string): string | undefined =>
    color.startsWith('#') ? color : STATUS_COLORS.get(color);

/**
 * Returns the colour of a button. In addition to the colours of cards, this can be a theme colour or any CSS colour.
 */
export const getButtonColor = (color: string): string | undefined =>
    getCardColor(color) ?? (/^\w+$/.test(color) ? themeColor(color) : color || undefined);
