interface PickOptions {
    /** The allowed types, as in a file field: "image/*", ".pdf". */
    accept?: string;
    /** Opens the camera instead of the file picker. */
    fromCamera?: boolean;
    multiple?: boolean;
}

/** The field of the open picker. Without a reference to it, Safari may delete it together with the chosen files. */
let openField: HTMLInputElement | undefined;

/** Whether the camera or a file picker is open. On phones, it hides the page as if the user had left the app. */
export const isPickingFiles = (): boolean => openField !== undefined;

/**
 * Lets the user choose files. Returns none if the user cancels. Works only in the handler of a tap or key: otherwise
 * browsers open nothing, and the promise stays pending.
 */
export function pickFiles({accept = '', fromCamera = false, multiple = false}: PickOptions = {}): Promise<File[]> {
    const field = document.createElement('input');
    field.type = 'file';
    field.accept = accept;
    field.multiple = multiple;
    if (fromCamera) {
        field.capture = 'environment';
    }
    return new Promise(resolve => {
        const close = () => {
            openField = undefined;
            resolve([...(field.files ?? [])]);
        };
        field.addEventListener('change', close);
        field.addEventListener('cancel', close);
        openField = field;
        field.click();
    });
}

/** Keeps the browser from opening a file in place of the app when the user drops one on the page. */
export function ignoreDroppedFiles(): void {
    const ignore = (event: DragEvent) => {
        if (event.dataTransfer?.types.includes('Files')) {
            event.preventDefault();
            event.dataTransfer.dropEffect = 'none';
        }
    };
    addEventListener('dragover', ignore);
    addEventListener('drop', ignore);
}
