/* What is opened from other screens, seldom enough to come later than these. */
export {About} from './about/about';
export {Code} from './code/code';
export {ErrorTeamsList} from './error_teams_list/error_teams_list';
export {OptionsModal} from './options_modal/options_modal';
export {PerfMetrics} from './perf_metrics/perf_metrics';
export {SlideUp} from './slide_up/slide_up';
export {TermsOfService} from './terms_of_service/terms_of_service';
