import {getEmoticonName} from './emoticons';

/** Matches a code such as ":tada:" at the start of a text, and captures the name. */
export const reEmoji = /^:([a-z\d_+-]+):(?![a-z\d_])/i;

/** Matches an emoticon such as ":-)" at the start of a text, if a space, one of `*_~?` or nothing follows. */
export const reEmoticon =
    /^(?:[:;]-?\)|:-?[o\]dp[@(/s|$]|x-d|:['’]-?\(|:-x|:`-?\(|:&#(?:x27|39);\(|(?:<|&lt;)\/?3)(?=[\s*_~?]|$)/i;

/** Matches the text up to the next character that can start an emoji. */
export const reMain = /^.+?(?=[:;x<]|$)/is;

interface EmojiPiece {
    emojiName: string;
    literal: string;
}

function readPiece(text: string): EmojiPiece | string {
    const [code, name] = reEmoji.exec(text) ?? [];
    if (code && name) {
        return {emojiName: name, literal: code};
    }
    const [emoticon = ''] = reEmoticon.exec(text) ?? [];
    const emojiName = getEmoticonName(emoticon);
    return emojiName ? {emojiName, literal: emoticon} : (reMain.exec(text)?.[0] ?? text);
}

/**
 * Splits a text at codes such as ":tada:" and emoticons. The name in a code may be that of no emoji. Plain text can come
 * in several pieces, and keeps its emoji characters.
 */
export function splitAtEmojis(text: string): Array<EmojiPiece | string> {
    const pieces: Array<EmojiPiece | string> = [];
    for (let rest = text; rest; ) {
        const piece = readPiece(rest);
        pieces.push(piece);
        rest = rest.slice((typeof piece === 'string' ? piece : piece.literal).length);
    }
    return pieces;
}
