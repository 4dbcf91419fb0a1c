/*
 * The channel sidebar, the messages, the text box and search results carry `data-pane`. F6 moves the focus to the next
 * one, Shift+F6 to the previous one, so that each is one key press away from the others.
 */

const getPanes = () =>
    [...document.querySelectorAll<HTMLElement>('[data-pane]')].filter(
        pane => !pane.closest('[inert]') && pane.checkVisibility(),
    );

/** Moves the focus to the next pane, or to the previous one. In the sidebar, it starts at the current channel. */
export function focusPane(direction: 'next' | 'previous'): void {
    const panes = getPanes();
    const current = panes.findIndex(pane => pane.contains(document.activeElement));
    const position = direction === 'next' ? current + 1 : Math.max(current, 0) - 1;
    const pane = panes.at(position % panes.length);
    const target = pane?.querySelector<HTMLElement>('[aria-current=page]') ?? pane;
    target?.focus({focusVisible: true});
}

/** Moves the focus between panes with F6 and Shift+F6. Returns a function that stops this. */
export function handlePaneKeys(): () => void {
    const onKeyDown = (event: KeyboardEvent) => {
        if (event.key === 'F6' && !event.ctrlKey && !event.altKey && !event.metaKey) {
            event.preventDefault();
            focusPane(event.shiftKey ? 'previous' : 'next');
        }
    };
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
}
