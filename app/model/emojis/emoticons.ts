/** The keys are emoticons without the hyphen. */
const NAMES: Record<string, string> = {
    ':)': 'slightly_smiling_face',
    ';)': 'wink',
    ':o': 'open_mouth',
    ':]': 'blush',
    ':d': 'smile',
    xd: 'laughing',
    ':p': 'stuck_out_tongue',
    ':[': 'angry',
    ':@': 'rage',
    ':(': 'slightly_frowning_face',
    ":'(": 'cry',
    ':/': 'confused',
    ':s': 'confounded',
    ':|': 'neutral_face',
    ':$': 'flushed',
    ':x': 'no_mouth',
    '<3': 'heart',
    '</3': 'broken_heart',
};

/** The name of the emoji for an emoticon such as ":-)". */
export const getEmoticonName = (text: string): string | undefined =>
    NAMES[
        text
            .toLowerCase()
            .replace('&lt;', '<')
            .replace(/[’`]|&#x27;|&#39;/, "'")
            .replace('-', '')
    ];
