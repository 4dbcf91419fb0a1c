import type {Page} from 'playwright-core';

/* The lower bound for the message list: the time that the browser needs for the same rows as static HTML. */

/** Covers the message list by an empty copy. Returns functions that fill the copy with static rows, and remove it. */
export async function replaceList(page: Page) {
    const copy = await page.locator('[data-screen=Channel] [data-scroller]').evaluateHandle((list: HTMLElement) => {
        const cover = list.cloneNode(false) as HTMLElement;
        cover.removeAttribute('data-scroller');
        Object.assign(cover.style, {position: 'absolute', inset: 0});
        list.after(cover);
        // The list keeps its layout, so that it stays as it was.
        list.style.visibility = 'hidden';
        return cover;
    });
    return {
        /** Shows the list's rows, or only those in view. Returns the milliseconds until the page has rendered them. */
        show: (which: 'all' | 'in view'): Promise<number> =>
            copy.evaluate(async (cover: HTMLElement, wanted) => {
                const list = cover.previousElementSibling as HTMLElement;
                const view = list.getBoundingClientRect();
                const all = list.cloneNode(true) as HTMLElement;
                const rows = [...all.querySelectorAll('[data-item]')];
                for (const [index, row] of list.querySelectorAll('[data-item]').entries()) {
                    const {top, bottom} = row.getBoundingClientRect();
                    if (wanted === 'in view' && (bottom < view.top || top > view.bottom)) {
                        rows[index]?.remove();
                    }
                }
                const html = all.innerHTML;
                cover.replaceChildren();
                await new Promise(requestAnimationFrame);
                await new Promise(requestAnimationFrame);
                const begun = performance.now();
                cover.innerHTML = html;
                await new Promise(resolve => setTimeout(resolve));
                return performance.now() - begun;
            }, which),
        /** Adds a copy of the newest row. */
        addRow: (): Promise<void> =>
            copy.evaluate((cover: HTMLElement) => {
                const row = [...cover.querySelectorAll('[data-item]')].at(-1);
                row?.insertAdjacentHTML('afterend', row.outerHTML);
            }),
        remove: (): Promise<void> =>
            copy.evaluate((cover: HTMLElement) => {
                (cover.previousElementSibling as HTMLElement).style.visibility = '';
                cover.remove();
            }),
    };
}
