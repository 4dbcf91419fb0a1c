/*
 * Shows the allowed themes as tiles with thumbnails, and the custom theme as a row below them. A
 * press on either saves the theme for the current team. No selection is held here: the mark
 * follows the theme in the store, so it moves when that changes. Only the custom theme is copied
 * into local state.
 */
import {useState} from 'react';
import {saveTheme} from '@/actions/users/theme';
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Row} from '@/components/kit/rows/row';
import {useText} from '@/i18n/use_text';
import {useDispatch, useSelector} from '@/store/react';
import {getCurrentTeamId} from '@/store/selectors/current';
import {getAllowedThemes, getCustomTheme, getTheme, type ListedTheme} from '@/store/selectors/settings/theme';
import {concatStyles} from '@/styles/class_names';
import styles from './theme_settings.module.css';
import {ThemeThumbnail} from './theme_thumbnail';

/** Lets the user choose the colours of the app, for the current team. */
export function ThemeSettings() {
    const text = useText();
    const dispatch = useDispatch();
    const teamId = useSelector(getCurrentTeamId);
    const themes = useSelector(getAllowedThemes);
    // A theme that was saved by another app may lack a type.
    const current = useSelector(getTheme).type?.toLowerCase();
    // Keeps the custom theme in the list after another one was selected.
    const customTheme = useSelector(getCustomTheme);
    // The initial value covers a custom theme that is known at the first render. One that arrives
    // later is set during rendering, which makes React render again at once. The check for an
    // empty state stops this after one pass, and it also means that the first custom theme found
    // stays listed until the screen is closed.
    const [listedCustomTheme, setListedCustomTheme] = useState(customTheme);
    if (customTheme && !listedCustomTheme) {
        setListedCustomTheme(customTheme);
    }

    const setTheme = (theme: ListedTheme) => dispatch(saveTheme(teamId, theme));
    // Both sides are in lower case, so a stored "Custom" matches "custom". If the current theme
    // has no type, `current` is undefined and nothing is marked.
    const isCurrent = ({type}: ListedTheme) => type.toLowerCase() === current;
    return (
        <main className="page" data-testid="theme_settings.screen">
            <div className={styles.tiles}>
                {themes.map(theme => (
                    <button
                        key={theme.key}
                        type="button"
                        aria-pressed={isCurrent(theme)}
                        className={concatStyles(styles.tile, isCurrent(theme) && styles.selected)}
                        data-testid={`theme_settings.${theme.key}`}
                        onClick={() => setTheme(theme)}
                    >
                        <ThemeThumbnail theme={theme} />
                        {isCurrent(theme) && <OrvicIcon name="check-circle" className={styles.check} />}
                        <span>{theme.type}</span>
                    </button>
                ))}
            </div>
            {listedCustomTheme && (
                <div className="group">
                    <Row
                        title={text('user.settings.display.custom_theme')}
                        trailing={isCurrent(listedCustomTheme) && <OrvicIcon name="check" />}
                        aria-pressed={isCurrent(listedCustomTheme)}
                        onPress={() => setTheme(listedCustomTheme)}
                        testID="theme_settings.custom"
                    />
                </div>
            )}
        </main>
    );
}
