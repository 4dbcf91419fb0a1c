import {type GlyphName, glyphs} from './icon_glyphs';
import {Pictogram, type PictogramLook} from './pictogram';

/** One of the app's pictograms, by its name. */
export const OrvicIcon = ({name, ...look}: PictogramLook & {name: GlyphName}) => (
    <Pictogram outline={glyphs[name]} {...look} />
);
