const colors: Array<{color: string}> = [];

const applyColor = () => {
    const color = colors.at(-1)?.color;
    if (color) {
        document.querySelector('meta[name="theme-color"]')?.setAttribute('content', color);
    }
};

/** Sets the colour of the system's status bar. The returned function brings back the last other colour, if any. */
export function colorStatusBar(color: string): () => void {
    const entry = {color};
    colors.push(entry);
    applyColor();
    return () => {
        colors.splice(colors.indexOf(entry), 1);
        applyColor();
    };
}
