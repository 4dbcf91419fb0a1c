import {themeColor} from '@/styles/theme';

/** The colours that integrations name by what they tell. */
const STATUS_COLORS = new Map([
    ['good', '#00c100'],
    ['warning', '#dede01'],
    ['danger', themeColor('errorTextColor')],
    ['default', themeColor('centerChannelColor')],
    ['primary', themeColor('buttonBg')],
    ['success', themeColor('onlineIndicator')],
]);

/** A card's colour: any other word leaves it as it is. */
export const getCardColor = (color: string): string | undefined =>
    color.startsWith('#') ? color : STATUS_COLORS.get(color);

/** A button's may also be one of the theme's, or whatever is a colour. */
export const getButtonColor = (color: string): string | undefined =>
    getCardColor(color) ?? (/^\w+$/.test(color) ? themeColor(color) : color || undefined);
