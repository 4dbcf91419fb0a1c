import {createContext} from 'react';

/** The id of the post that a text belongs to, perhaps as part of a card. Undefined for other texts. */
export const PostId = createContext<string | undefined>(undefined);
