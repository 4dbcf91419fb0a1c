import {onPageStateChange, setCovered} from './app_state';
import {restoreCaret} from './keyboard';

type Reason = 'locked' | 'in the background' | 'closed';

interface Notice {
    title: string;
    text: string;
    button: string;
    onPress: () => void;
}

const activeReasons = new Set<Reason>();
let cover: HTMLDialogElement | undefined;

/** A modal dialog above all others: what it covers can't be pressed, and is hidden from screen readers. */
function createCover(): HTMLDialogElement {
    const dialog = document.createElement('dialog');
    dialog.className = 'cover on-sidebar';
    dialog.ariaLabel = document.title;
    dialog.setAttribute('closedby', 'none');
    // Safari doesn't support `closedby`.
    dialog.addEventListener('cancel', event => event.preventDefault());
    document.body.append(dialog);
    return dialog;
}

/** Covers the app for a reason, or withdraws that reason. The app is visible again when no reason is left. */
export function coverScreens(reason: Reason, isCovered = true): void {
    if (isCovered) {
        activeReasons.add(reason);
    } else {
        activeReasons.delete(reason);
    }
    const wasCovered = cover?.open ?? false;
    if (wasCovered === activeReasons.size > 0) {
        return;
    }
    if (wasCovered) {
        cover?.close();
        restoreCaret();
        removeNotice();
    } else {
        cover ??= createCover();
        cover.showModal();
    }
    setCovered(!wasCovered);
}

/** Removes the notice from the cover. */
export const removeNotice = (): void => cover?.replaceChildren();

/** Shows a notice with a button on the cover. */
export function showNotice({title, text, button, onPress}: Notice): void {
    const heading = Object.assign(document.createElement('h1'), {textContent: title});
    const reason = Object.assign(document.createElement('p'), {role: 'alert', textContent: text});
    const action = Object.assign(document.createElement('button'), {
        className: 'button button-primary',
        textContent: button,
        onclick: onPress,
    });
    cover?.replaceChildren(heading, reason, action);
    action.focus();
}

/** Opens a modal dialog. If the cover is open, it stays on top. */
export function openBelowCover(dialog: HTMLDialogElement): void {
    const isCovered = cover?.open;
    if (isCovered) {
        cover?.close();
    }
    dialog.showModal();
    if (isCovered) {
        cover?.showModal();
    }
}

let removeListener = () => {};

/** Covers the app while it is in the background, so that the system's list of open apps doesn't show its content. */
export function blurAppScreen(enabled: boolean): void {
    removeListener();
    removeListener = enabled
        ? onPageStateChange(state => coverScreens('in the background', state === 'background'))
        : () => {};
}

/** Closes the app. Browsers often ignore that, so it covers the app, and restarts when the user returns. */
export function quitApp(): void {
    coverScreens('closed');
    onPageStateChange(state => state === 'active' && location.reload());
    window.close();
}
