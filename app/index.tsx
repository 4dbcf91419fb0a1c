import './init/first_requests';

// `first_requests` has sent requests to the server, which responds while this file is loading.
import('./init/launch').then(({startApp}) => startApp());
