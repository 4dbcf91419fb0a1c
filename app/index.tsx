import {startApp} from './init/launch';

startApp();
