/** The tokens of the session that a sign-on has created. */
export interface SignOnTokens {
    token: string;
    csrf: string;
}

/** The names of the cookies, and of the query parameters in a callback. */
export const TOKEN_NAME = 'HVAUTHTOKEN';
export const CSRF_NAME = 'HVCSRF';
