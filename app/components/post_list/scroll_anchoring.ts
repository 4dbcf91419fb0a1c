/**
 * Keeps the visible rows of a reversed list in place while rows below them are added or change their height. Does
 * nothing in browsers with scroll anchoring, which Safari has since version 27. Returns a function that stops this.
 */
export function anchorScrolling(list: HTMLElement): () => void {
    const content = list.firstElementChild;
    if (!content || CSS.supports('overflow-anchor', 'auto')) {
        return () => undefined;
    }
    /** The first visible row, and its distance from the end of the list, which scrolling doesn't change. */
    let anchor: {row: Element; distance: number} | undefined;
    const getDistance = (row: Element) => content.getBoundingClientRect().bottom - row.getBoundingClientRect().top;

    const update = () => {
        const {top, height} = list.getBoundingClientRect();
        const getOffset = (row: Element) => row.getBoundingClientRect().top - top;
        // At its end, the list shows new posts at once. A row far from the visible ones is left from before a jump.
        if (anchor?.row.isConnected && list.scrollTop < 0 && Math.abs(getOffset(anchor.row)) < height) {
            const growth = getDistance(anchor.row) - anchor.distance;
            // Setting the position, even to the same value, can stop a scroll that is under way.
            if (Math.abs(growth) >= 1) {
                list.scrollTop -= growth;
            }
        }
        const row = Array.from(list.querySelectorAll('[data-item]')).find(each => getOffset(each) >= 0);
        anchor = row && {row, distance: getDistance(row)};
    };
    const observer = new ResizeObserver(update);
    observer.observe(content);
    list.addEventListener('scroll', update, {passive: true});
    return () => {
        observer.disconnect();
        list.removeEventListener('scroll', update);
    };
}
