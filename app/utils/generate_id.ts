/** An id of the client's own making; the server's never begin with "uid". */
export const generateId = (): string =>
    `uid${'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, place => {
        const digit = Math.floor(Math.random() * 16);
        return (place === 'y' ? (digit % 4) + 8 : digit).toString(16);
    })}`;
