const PREFIX = 'uid';

/** Creates a random id for objects that the server doesn't know yet. */
export const generateId = (): string =>
    `${PREFIX}${'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, place => {
        const digit = Math.floor(Math.random() * 16);
        return (place === 'y' ? (digit % 4) + 8 : digit).toString(16);
    })}`;

/** Whether an id was created by `generateId`. Ids of the server can begin with the same prefix, but have no hyphens. */
export const isGeneratedId = (id: string): boolean => id.startsWith(PREFIX) && id.includes('-');
