import type {Locator, Page} from 'playwright-core';
import type {ScreenId} from '@/navigation/screens';
import {PASSWORD} from '../../server/sample/small';

type Press = (screen: Locator) => Promise<unknown>;

/** Presses a button of a screen, and then others in the sheets that open. */
const button =
    (name: string, ...next: string[]): Press =>
    async screen => {
        const opener = screen.getByRole('button', {name}).first();
        // If the test has clicked the button before, and it still has the focus, Enter would belong to the text box.
        await opener.blur();
        await opener.press('Enter');
        for (const option of next) {
            await screen.page().getByRole('button', {name: option}).last().press('Enter');
        }
    };

const post =
    (text: string, key: string): Press =>
    screen =>
        screen.getByRole('article').filter({hasText: text}).last().press(key);

const command =
    (text: string): Press =>
    async screen => {
        await screen.getByRole('textbox').fill(text);
        await screen.getByRole('textbox').press('Enter');
    };

const enterAsCleo: Press = async screen => {
    await screen.getByLabel('Username').fill('cleo');
    await screen.getByLabel('Password').fill(PASSWORD);
    await screen.getByLabel('Password').press('Enter');
};

const openTimezones: Press = async screen => {
    await screen.getByRole('switch').setChecked(false);
    await button('Change timezone')(screen);
};

const widenWindow: Press = async screen => {
    await screen.page().setViewportSize({width: 1280, height: 800});
    await button('Sidebar')(screen);
};

const openThreadOptions: Press = async screen => {
    await button('Threads')(screen);
    const page = screen.page();
    // The focus moves there when the menu has closed.
    await activeScreen(page, 'Channel').and(page.locator(':focus, :has(:focus)')).waitFor();
    await page.locator('[data-testid^="global_threads."][role=article]').first().press(' ');
};

const notify: Press = screen => {
    const push = {payload: {type: 'message', channel_id: 'other', channel_name: 'Books', message: 'Hello'}};
    return screen
        .page()
        .evaluate(data => navigator.serviceWorker.dispatchEvent(new MessageEvent('message', {data})), {push});
};

/** The screens at which tests start, so that `openScreen` doesn't open them. */
export type FirstScreen = 'Channel' | 'ErrorTeamsList' | 'LoginOptions' | 'SelectServer' | 'TermsOfService';

/** A button in the bar of a thread, and screens that need a camera or a build for developers, or that nothing opens. */
type Unreachable =
    'ThreadFollow' | 'Camera' | 'PerfMetrics' | 'ClockDisplaySettings' | 'NotificationSettingsMentionsKeywords';

type OpenedScreen = Exclude<ScreenId, FirstScreen | Unreachable>;

/** How to open each screen from another one with the keyboard, for the administrator Ada in the channel Planning. */
const OPENERS: Record<OpenedScreen, [from: ScreenId, press: Press]> = {
    Login: ['LoginOptions', button('AD/LDAP username')],
    ForgotPassword: ['Login', button('I forgot my password')],
    MFA: ['Login', enterAsCleo],
    SSO: ['LoginOptions', button('Pellisign')],

    Code: ['Channel', button('more lines')],
    Table: ['Channel', button('Table')],
    Gallery: ['Channel', button('plan.png')],
    ReactionList: ['Channel', screen => screen.getByRole('button', {name: 'cake, 1'}).press('ContextMenu')],
    PostOptions: ['Channel', post('Who has the key?', ' ')],
    AddReaction: ['PostOptions', button('Add Reaction')],
    EditPost: ['PostOptions', button('Edit')],
    Thread: ['Channel', post('Who has the key?', 'Enter')],
    ParticipantsList: ['Channel', button('THREAD PARTICIPANTS')],
    UserProfile: ['Channel', button('Ben Ortiz')],
    SlideUp: ['Channel', button('Take Photo')],
    Search: ['Channel', button('Channel Search')],
    ExpandedAnnouncementBanner: ['Channel', button('The garden is open.')],
    InteractiveDialog: ['Channel', command('/trial')],
    PluginInternal: ['Channel', command('/garden map')],

    MainSidebar: ['Channel', button('Channels and teams')],
    OptionsModal: ['MainSidebar', button('Add Channels')],
    MoreChannels: ['MainSidebar', button('Add Channels', 'More Channels')],
    CreateChannel: ['MainSidebar', button('Add Channels', 'Create')],
    MoreDirectMessages: ['MainSidebar', button('Add Channels', 'New Conversation')],

    ChannelInfo: ['Channel', button('Planning')],
    ChannelNotificationPreference: ['ChannelInfo', button('Mobile Notifications')],
    PinnedPosts: ['ChannelInfo', button('Pinned Messages')],
    ChannelMembers: ['ChannelInfo', button('Manage Members')],
    ChannelAddMembers: ['ChannelInfo', button('Add Members')],
    EditChannel: ['ChannelInfo', button('Edit Channel')],
    AppForm: ['ChannelInfo', button('Order seeds')],
    SelectorScreen: ['AppForm', button('Crop')],

    SettingsSidebar: ['Channel', button('More Options')],
    CustomStatus: ['SettingsSidebar', button('Set a Status')],
    ClearAfter: ['CustomStatus', button('In a meeting', 'Clear After')],
    RecentMentions: ['SettingsSidebar', button('Recent Mentions')],
    Permalink: ['RecentMentions', post('bring the plan', 'Enter')],
    SavedPosts: ['SettingsSidebar', button('Saved Messages')],
    EditProfile: ['SettingsSidebar', button('Edit Profile')],

    Settings: ['SettingsSidebar', button('Settings')],
    NotificationSettings: ['Settings', button('Notifications')],
    NotificationSettingsMentions: ['NotificationSettings', button('Mentions')],
    NotificationSettingsMobile: ['NotificationSettings', button('Mobile')],
    NotificationSettingsEmail: ['NotificationSettings', button('Email')],
    NotificationSettingsAutoResponder: ['NotificationSettings', button('Automatic')],
    SelectTeam: ['Settings', button('Open teams')],
    AdvancedSettings: ['Settings', button('Advanced Settings')],
    About: ['Settings', button('About')],
    DisplaySettings: ['Settings', button('Display')],
    ThemeSettings: ['DisplaySettings', button('Theme')],
    TimezoneSettings: ['DisplaySettings', button('Timezone')],
    SelectTimezone: ['TimezoneSettings', openTimezones],

    // From here on, the window is wide.
    SidebarSettings: ['DisplaySettings', widenWindow],
    Call: ['ChannelInfo', button('Start Call', 'No one is talking')],
    CallOtherActions: ['Call', button('More')],
    Notification: ['Channel', notify],
    // Leaves the channel.
    GlobalThreadOptions: ['MainSidebar', openThreadOptions],
};

/** The screens that `openScreen` can open. */
export const OPENED_SCREENS = Object.keys(OPENERS) as OpenedScreen[];

const REACHABLE = ':not([inert], [inert] *, [data-covered], [data-leaving], [data-leaving] *)';

/** The screen if the user can reach it now, and not just sees it behind others. */
export const activeScreen = (page: Page, name: ScreenId): Locator => page.locator(`[data-screen=${name}]${REACHABLE}`);

/**
 * Opens a screen of `OPENED_SCREENS` with the keyboard. Before that, closes the ones that are in the way, and opens
 * those that lead to it. Fails if the focus is lost when a screen closes.
 */
export async function openScreen(page: Page, name: ScreenId): Promise<void> {
    const [from, press] = OPENERS[name as OpenedScreen];
    while (!(await activeScreen(page, from).count())) {
        const isAtStart = await activeScreen(page, 'Channel').or(activeScreen(page, 'LoginOptions')).count();
        if (!isAtStart) {
            await page.keyboard.press('Escape');
            // The screen below becomes reachable a moment after the press.
            await page.locator(`[data-screen]${REACHABLE}:is(:focus, :has(:focus))`).waitFor();
        } else if (from in OPENERS) {
            await openScreen(page, from);
        }
    }
    if (from === 'Channel') {
        // When a channel opens, its text box soon takes the focus from the screen, and would get the key.
        await page.locator(':focus:not([data-screen])').waitFor();
    }
    await press(activeScreen(page, from));
    await activeScreen(page, name).waitFor();
    // If it was closed just before, the old one is still moving away, and has the same fields.
    await page
        .locator(`[data-leaving] [data-screen=${name}], [data-leaving][data-screen=${name}]`)
        .first()
        .waitFor({state: 'detached'});
}
