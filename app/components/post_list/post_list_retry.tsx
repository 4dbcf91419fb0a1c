import {OrvicIcon} from '@/components/icons/orvic_icon';
import {Button} from '@/components/kit/buttons/button';
import {IntlText} from '@/components/text/intl_text';

/** Stands in the place of a list that could not be loaded. */
export const PostListRetry = ({retry}: {retry: () => void}) => (
    <div className="empty">
        <Button onPress={retry}>
            <OrvicIcon name="refresh" />
            <IntlText id="mobile.post.retry" />
        </Button>
    </div>
);
