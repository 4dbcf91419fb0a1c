/* What there is to see before somebody is signed in. */
export {ForgotPassword} from './forgot_password/forgot_password';
export {Login} from './login/login';
export {LoginOptions} from './login_options/login_options';
export {MFA} from './mfa/mfa';
export {SelectServer} from './select_server/select_server';
export {SSO} from './sso/sso';
