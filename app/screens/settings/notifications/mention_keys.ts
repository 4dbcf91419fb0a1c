/** The keywords that mention a user. The username is separate, as it has its own switch. */
export interface MentionWords {
    keywords: string;
    usernameMention: boolean;
}

/** Separates the username from the other stored keywords. They are divided by commas. */
export function readMentionKeys(stored: string | undefined, username: string): MentionWords {
    const words = stored?.split(',') ?? [];
    const usernameIndex = words.indexOf(username);
    return {
        keywords: (usernameIndex < 0 ? words : words.toSpliced(usernameIndex, 1)).join(','),
        usernameMention: usernameIndex >= 0,
    };
}

/** Chinese and Japanese keyboards have commas of their own. */
const COMMA = /[,，、]/;

/** Returns the keywords as they are stored: without spaces, and with the username at the end if it is on. */
export const writeMentionKeys = ({keywords, usernameMention}: MentionWords, username: string): string =>
    [...(keywords ? keywords.replace(/\s/g, '').split(COMMA) : []), ...(usernameMention ? [username] : [])].join(',');
