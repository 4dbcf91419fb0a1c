import {waitUntilIdle} from '@platform/frames';
import {prepareIcons} from '@/navigation/host/screen_top_bar';
import {prepareScreen} from '@/navigation/registry';
import type {ScreenId} from '@/navigation/screens';

/** The screens that a tap or two opens from a channel, the most frequent ones first. */
const NEXT_SCREENS: ScreenId[] = [
    'Thread',
    'PostOptions',
    'ChannelInfo',
    'Search',
    'UserProfile',
    'Gallery',
    'RecentMentions',
    'Settings',
    'ChannelMembers',
    'MoreChannels',
    'MoreDirectMessages',
    'CreateChannel',
    'EditProfile',
];

async function prepareMarkdown(): Promise<void> {
    try {
        const markdown = await import('@/components/markdown/markdown');
        await markdown.prepareMarkdown();
    } catch {
        // Opening a screen that needs it tries again.
    }
}

/**
 * Loads what the next screens need, so that they open with their content. One module at a time, and only while the app
 * is idle, to keep a slow phone responsive.
 */
export async function prepareNextScreens(): Promise<void> {
    for (const prepare of [prepareIcons, prepareMarkdown, ...NEXT_SCREENS.map(name => () => prepareScreen(name))]) {
        await waitUntilIdle();
        await prepare();
    }
}
