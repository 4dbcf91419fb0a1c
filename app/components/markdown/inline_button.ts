import {createStyleSheet} from '@/styles/style_sheet';

/** The class of a button that is a word of a text, and is selected and copied with it. */
export const {inlineButton} = createStyleSheet({inlineButton: {userSelect: 'text'}});
