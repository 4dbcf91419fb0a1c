/**
 * Returns the link that opened the app, such as "https://chat.example.org/team/channels/town-square", or an empty text.
 * Removes it from the address bar, so that a reload doesn't open it again. The app itself is at "/".
 */
export function takeInitialURL(): string {
    const {href, pathname} = location;
    if (pathname === '/') {
        return '';
    }
    history.replaceState(history.state, '', '/');
    return href;
}
