/*
 * Serves a map of the greenhouses, its script, the data the script loads, and a page for each
 * greenhouse. The map page arrives empty; its script then fetches the list and adds a tile for
 * each number. Links and requests are relative, so the four routes have to stay next to each
 * other.
 */
import {html} from 'hono/html';
import {notFound} from '../../chat/errors';
import type {Ctx, Routes} from '../../chat/http';

/** The path of the garden's pages below "/plugins". */
export const PAGES = '/com.halvane.garden';

/** The moisture of each greenhouse in per cent. */
const GREENHOUSES = [48, 52, 61, 17, 55, 49, 63, 58, 44, 51, 60, 57];

/**
 * Uses `await` at the top level, which works only in a module; hence `type="module"` on the map
 * page. Values below 20 are marked as dry, so 17 is and 44 is not.
 */
const MAP_SCRIPT = `
const answer = await fetch('greenhouses');
for (const moisture of await answer.json()) {
    const tile = document.createElement('i');
    tile.textContent = moisture + ' %';
    tile.classList.toggle('dry', moisture < 20);
    document.querySelector('#map').append(tile);
}
`;

function sendPage(c: Ctx, title: string, body: ReturnType<typeof html>) {
    // Scripts may come only from the server itself, not from the page's markup, so the map loads
    // "map.js" as a file. The exception for styles is needed by the `<style>` element below.
    c.header('Content-Security-Policy', "default-src 'self'; style-src 'unsafe-inline'");
    return c.html(html`<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<title>${title}</title>
<style>
body {font: 16px/1.5 sans-serif; margin: 24px; color: #1b1d22; background: #eef6ea}
a {color: #1c58d9}
input, button {font: inherit}
i {display: inline-grid; place-items: center; width: 72px; height: 48px; margin: 4px; border-radius: 8px; background: #57a041}
i.dry {background: #d9a441}
</style>
<h1>${title}</h1>
${body}
</html>`);
}

/** The garden's pages. Like those of other plugins, they use scripts, requests with the user's session, and forms. */
export const addPages: Routes = plugins => {
    plugins.get(`${PAGES}/map`, c =>
        sendPage(
            c,
            'Map of the garden',
            html`<p id="map"></p>
<p>Number 4 is dry: <a href="greenhouse?number=4" target="_blank">have a look</a>, or read <a href="https://example.org/watering">about watering</a>.</p>
<form action="greenhouse">
<label>Greenhouse <input name="number" type="number" min="1" max="${GREENHOUSES.length}" required></label>
<button>Show</button>
</form>
<script type="module" src="map.js"></script>`,
        ),
    );

    plugins.get(`${PAGES}/map.js`, c => c.body(MAP_SCRIPT, 200, {'Content-Type': 'text/javascript'}));

    plugins.get(`${PAGES}/greenhouses`, c => c.json(GREENHOUSES));

    plugins.get(`${PAGES}/greenhouse`, c => {
        const number = Number(c.req.query('number'));
        // Greenhouses are numbered from 1, so number 4 reads index 3, which is 17. For 0, 13, a
        // fraction or a missing number there is no such element, and the check below answers with
        // an error.
        const moisture = GREENHOUSES[number - 1];
        if (!moisture) {
            throw notFound('greenhouse');
        }
        return sendPage(
            c,
            `Greenhouse ${number}`,
            html`<p>The soil has ${moisture} % moisture.</p><a href="map">Back</a>`,
        );
    });
};
