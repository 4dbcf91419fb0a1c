import {getEmoticonName} from './emoticons';

/** A code such as ":tada:", whose name it catches. */
export const reEmoji = /^:([a-z\d_+-]+):(?![a-z\d_])/i;

/** All that `getEmoticonName` knows, where nothing else begins right behind it. */
export const reEmoticon =
    /^(?:[:;]-?\)|:-?[o\]dp[@(/s|$]|x-d|:['’]-?\(|:-x|:`-?\(|:&#(?:x27|39);\(|(?:<|&lt;)\/?3)(?=[\s*_~?]|$)/i;

/** All before the next character that an emoji may begin with. */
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

/** A short text as words and emoji. */
export function splitAtEmojis(text: string): Array<EmojiPiece | string> {
    const pieces: Array<EmojiPiece | string> = [];
    for (let rest = text; rest; ) {
        const piece = readPiece(rest);
        pieces.push(piece);
        rest = rest.slice((typeof piece === 'string' ? piece : piece.literal).length);
    }
    return pieces;
}
