/** The words that mention a user, apart from the plain username, which has a switch of its own. */
export interface MentionWords {
    keywords: string;
    usernameMention: boolean;
}

export function readMentionKeys(stored: string | undefined, username: string): MentionWords {
    const words = stored?.split(',') ?? [];
    const place = words.indexOf(username);
    return {
        keywords: (place < 0 ? words : words.toSpliced(place, 1)).join(','),
        usernameMention: place >= 0,
    };
}

/** Words hold no blanks, and the username comes last. */
export const writeMentionKeys = ({keywords, usernameMention}: MentionWords, username: string): string =>
    [...(keywords ? keywords.replace(/\s/g, '').split(',') : []), ...(usernameMention ? [username] : [])].join(',');
