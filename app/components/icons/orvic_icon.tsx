import {type GlyphName, glyphs} from './icon_glyphs';
import {Pictogram, type PictogramProps} from './pictogram';

/** An icon of the app by its name. */
export const OrvicIcon = ({name, ...props}: PictogramProps & {name: GlyphName}) => (
    <Pictogram outline={glyphs[name]} {...props} />
);
