// Sends the query of the redirect to the app, and removes it from the browser's history, because it contains tokens.
const query = new URLSearchParams(document.documentElement.dataset.query);
history.replaceState(null, '', location.origin);
const app = new BroadcastChannel(`callback ${query.get('id')}`);
// Browsers can refuse to close the page. It then opens the app.
const leave = () => {
    window.close();
    location.replace('/');
};
app.onmessage = leave;
app.postMessage(String(query));
// The app has not answered, so it was probably closed.
setTimeout(leave, 20000);
