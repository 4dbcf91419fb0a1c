import {getFriendlyDate} from '@/i18n/friendly_date';
import {useText} from '@/i18n/use_text';

/** How long ago something was, by the calendar. */
export const FriendlyDate = ({value, className}: {value: number; className?: string}) => (
    <time className={className}>{getFriendlyDate(useText(), value)}</time>
);
