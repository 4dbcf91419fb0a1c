import {dismissAllModalsAndPopToRoot, showSearchModal} from '@/navigation/helpers';
import styles from './mentions.module.css';
import {TextLink} from './text_link';

/** A hashtag. A tap closes all screens above the channel and searches for messages with the same tag. */
export function Hashtag({hashtag}: {hashtag: string}) {
    const search = async () => {
        await dismissAllModalsAndPopToRoot();
        showSearchModal(`#${hashtag}`);
    };
    return (
        <TextLink href={`#${hashtag}`} className={styles.mention} onPress={search}>
            #{hashtag}
        </TextLink>
    );
}
