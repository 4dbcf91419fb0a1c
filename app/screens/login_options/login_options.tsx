import {useSelector} from 'react-redux';
import {google, seal} from '@/components/early_outlines';
import {IntlText} from '@/components/intl_text';
import {Pictogram} from '@/components/pictogram';
import {SignInButton} from '@/components/sign_in/sign_in_button';
import {SignInScreen} from '@/components/sign_in/sign_in_screen';
import {useSinglePress} from '@/hooks/use_single_press';
import {useText} from '@/i18n/use_text';
import {AppLifecycleHandler} from '@/init/app_lifecycle_handler';
import type {SsoType} from '@/model/users/sign_on_providers';
import {goToScreen} from '@/navigation/helpers';
import {getConfig} from '@/store/selectors/config';
import {createStyleSheet} from '@/styles/style_sheet';
import {signInMethods} from './sign_in_methods';

const styles = createStyleSheet({choose: {marginBottom: 8, fontWeight: 600, textAlign: 'center'}});

const icons: {[T in SsoType]?: string} = {GITLAB: seal, GOOGLE: google};

/** Lets the user choose among the ways to sign in. */
export function LoginOptions() {
    const text = useText();
    const config = useSelector(getConfig);
    const once = useSinglePress();

    const goTo = (ssoType?: SsoType) => {
        AppLifecycleHandler.clearCookiesAndWebData();
        if (ssoType) {
            goToScreen('SSO', text('mobile.routes.sso'), {ssoType});
        } else {
            goToScreen('Login', text('mobile.routes.login'));
        }
    };

    return (
        <SignInScreen title={config.SiteName} subtitle={text('web.root.signup_info')}>
            <IntlText as="h3" id="mobile.login_options.choose_title" className={styles.choose} />
            {signInMethods(config, text).map(({ssoType, label, colors}) => {
                const icon = ssoType && icons[ssoType];
                return (
                    <SignInButton
                        key={ssoType ?? label}
                        type="button"
                        colors={colors}
                        onClick={() => once(() => goTo(ssoType))}
                    >
                        {icon && <Pictogram outline={icon} size={18} />}
                        {label}
                    </SignInButton>
                );
            })}
        </SignInScreen>
    );
}
