/*
 * Shows a button for each way to sign in that `signInMethods` returns, in that order. A method
 * with an `ssoType` starts single sign-on and opens its screen, and one without it opens the
 * password form. Both paths first call for cookies and web data to be cleared.
 */
import {clearCookiesAndWebData} from '@/actions/session/remove_user_data';
import {startSignOn} from '@/actions/session/start_sign_on';
import {google, seal} from '@/components/icons/early_outlines';
import {Pictogram} from '@/components/icons/pictogram';
import {SignInButton} from '@/components/sign_in/sign_in_button';
import {SignInScreen} from '@/components/sign_in/sign_in_screen';
import {IntlText} from '@/components/text/intl_text';
import {useText} from '@/i18n/use_text';
import type {SsoType} from '@/model/users/sign_on_providers';
import {goToScreen} from '@/navigation/helpers';
import {useDispatch, useSelector} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import {signInMethods} from './sign_in_methods';

/**
 * A provider without an outline here gets a button with only its label.
 */
const icons: {[T in SsoType]?: string} = {GITLAB: seal, GOOGLE: google};

/** Lets the user choose among the ways to sign in. A choice deletes the cookies of earlier attempts. */
export function LoginOptions() {
    const text = useText();
    const config = useSelector(getConfig);
    const dispatch = useDispatch();

    const goToLogin = () => {
        clearCookiesAndWebData();
        goToScreen('Login', {id: 'mobile.routes.login'});
    };
    // The sign-on is dispatched here, and the SSO screen receives what the dispatch returned. The
    // clearing is called before it, since afterwards it could delete cookies that the new attempt
    // has set.
    const goToSSO = (ssoType: SsoType) => {
        clearCookiesAndWebData();
        goToScreen('SSO', {id: 'mobile.routes.sso'}, {ssoType, signOn: dispatch(startSignOn(ssoType))});
    };

    return (
        <SignInScreen title={config.SiteName} subtitle={text('web.root.signup_info')}>
            <IntlText as="h3" id="mobile.login_options.choose_title" />
            {signInMethods(config, text).map(({ssoType, label, colors}) => {
                // The methods with a password have no `ssoType`, so they get no icon and their
                // label serves as the key.
                const icon = ssoType && icons[ssoType];
                return (
                    <SignInButton
                        key={ssoType ?? label}
                        type="button"
                        colors={colors}
                        onPress={() => (ssoType ? goToSSO(ssoType) : goToLogin())}
                    >
                        {icon && <Pictogram outline={icon} />}
                        {label}
                    </SignInButton>
                );
            })}
        </SignInScreen>
    );
}
