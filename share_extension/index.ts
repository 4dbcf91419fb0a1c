/* The script of share.html. With a static import, the page would load one more file, which costs a round trip. */

import('./open_share_page').then(({openSharePage}) => openSharePage());
