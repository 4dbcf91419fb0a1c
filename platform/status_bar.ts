const colors: Array<{color: string}> = [];

const paint = () => {
    const color = colors.at(-1)?.color;
    if (color) {
        document.querySelector('meta[name="theme-color"]')?.setAttribute('content', color);
    }
};

/** Colours the system's bar above the app. Returns the way to give it back the colour it had. */
export function colorStatusBar(color: string): () => void {
    const entry = {color};
    colors.push(entry);
    paint();
    return () => {
        colors.splice(colors.indexOf(entry), 1);
        paint();
    };
}
