/*
 * Turns the server's configuration and the dismissed text in the store into a coloured bar. One
 * selector gathers the text, the colours and the visibility, and the component passes them on to
 * the bar, which stays rendered and is told whether it is visible.
 */
import {OrvicIcon} from '@/components/icons/orvic_icon';
import {PlainTextMarkdown} from '@/components/markdown/plain_text_markdown';
import {goToScreen} from '@/navigation/helpers';
import {useSelector} from '@/store/react';
import {getConfig} from '@/store/selectors/config';
import type {GlobalState} from '@/store/state';
import {sameFields} from '@/utils/records';
import {IndicatorBar} from './indicator_bar';
import styles from './indicator_bar.module.css';

function getAnnouncement(state: GlobalState) {
    const {EnableBanner, BannerText = '', BannerColor, BannerTextColor} = getConfig(state);
    // The store keeps the text that was dismissed and not a flag, so a banner with a changed text
    // appears again. The setting is compared with the string 'true'. An empty text colour falls
    // back to black, as a missing one does.
    return {
        text: BannerText,
        background: BannerColor,
        color: BannerTextColor || '#000',
        isVisible: EnableBanner === 'true' && BannerText !== '' && BannerText !== state.views.announcement,
    };
}

/**
 * The administrators' announcement, cut off after one line, unless the user has dismissed it. A tap opens the whole
 * text.
 */
export function AnnouncementBanner() {
    // The selector builds a new object on each call. Comparing by fields avoids a render when none
    // of the values has changed.
    const announcement = useSelector(getAnnouncement, sameFields);
    const {background, color} = announcement;
    return (
        <IndicatorBar
            isVisible={announcement.isVisible}
            className={styles.announcement}
            style={{background, color}}
            onPress={() => goToScreen('ExpandedAnnouncementBanner', {id: 'mobile.announcement_banner.title'})}
            testID="announcement_banner"
        >
            <span className={`line ${styles.text}`}>
                <PlainTextMarkdown value={announcement.text} />
            </span>
            <OrvicIcon name="information-outline" className="icon-small" />
        </IndicatorBar>
    );
}
