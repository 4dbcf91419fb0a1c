/** What the server hands out at the end of a sign-on. */
export interface SignOnTokens {
    token: string;
    csrf: string;
    /** Where the sign-on ended, when that is known to be the server's address. */
    url?: string;
}

/** They bear these names as cookies and in the query of a callback. */
export const TOKEN = 'HVAUTHTOKEN';
export const CSRF = 'HVCSRF';
