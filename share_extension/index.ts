import('./open_share_page').then(({openSharePage}) => openSharePage());
