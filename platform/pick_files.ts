interface Choice {
    /** As in a file field: "image/*", ".pdf". */
    accept?: string;
    /** Takes a picture or film in place of choosing one. */
    fromCamera?: boolean;
    multiple?: boolean;
}

let isOpen = false;

/** Whether the camera or a file picker is open. On phones, it hides the page as if the user had left the app. */
export const isPickingFiles = (): boolean => isOpen;

/** Lets the user choose files of the device. Nothing for who turns away. It has to be called by a press. */
export function pickFiles({accept = '', fromCamera = false, multiple = false}: Choice = {}): Promise<File[]> {
    const field = document.createElement('input');
    field.type = 'file';
    field.accept = accept;
    field.multiple = multiple;
    if (fromCamera) {
        field.capture = 'environment';
    }
    return new Promise(resolve => {
        const close = () => {
            isOpen = false;
            resolve([...(field.files ?? [])]);
        };
        field.addEventListener('change', close);
        field.addEventListener('cancel', close);
        isOpen = true;
        field.click();
    });
}
