// Hands what the server sent along to the app that waits for it, and leaves no trace of it here.
const query = new URLSearchParams(document.documentElement.dataset.query);
history.replaceState(null, '', location.origin);
const app = new BroadcastChannel(`callback ${query.get('id')}`);
// A page that may not close itself becomes the app.
const leave = () => {
    window.close();
    location.replace('/');
};
app.onmessage = leave;
app.postMessage(String(query));
// Nobody waits any more.
setTimeout(leave, 20000);
