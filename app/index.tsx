import './init/first_requests';

// The page has long asked for this file, and the server answers while it arrives.
import('./init/launch').then(({startApp}) => startApp());
