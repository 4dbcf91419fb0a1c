const MARK = 'uid';

/** An id of the client's own making. */
export const generateId = (): string =>
    `${MARK}${'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, place => {
        const digit = Math.floor(Math.random() * 16);
        return (place === 'y' ? (digit % 4) + 8 : digit).toString(16);
    })}`;

/** The server's ids can begin with the mark, too, but have no hyphens. */
export const isGeneratedId = (id: string): boolean => id.startsWith(MARK) && id.includes('-');
