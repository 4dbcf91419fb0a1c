/*
 * Shows the status of the user and lets them choose another one from a bottom sheet. The sheet
 * answers with an index, which is looked up in `CHOICES` and passed to `change`. If automatic
 * replies are on, `change` asks for a confirmation before it sends the new status. The row itself
 * displays what the store holds, so it follows the store and not the choice.
 */
import {setStatus} from '@/actions/users/statuses';
import {tell} from '@/alerts/alerts';
import {confirmOutOfOfficeDisabled} from '@/alerts/out_of_office';
import {Row} from '@/components/kit/rows/row';
import {IntlText} from '@/components/text/intl_text';
import {UserStatusIcon} from '@/components/users/user_status_icon';
import type {MessageId} from '@/i18n/messages';
import {useText} from '@/i18n/use_text';
import {General} from '@/model/general';
import type {ChosenStatus} from '@/model/users/out_of_office';
import {closeSettingsSideMenu} from '@/navigation/helpers';
import {showBottomSheetWithOptions} from '@/navigation/open/bottom_sheet';
import {useDispatch, useSelector} from '@/store/react';
import {getStatusForUserId} from '@/store/selectors/users/users';

/**
 * Offline is left out on purpose of the lookup: `getLabelId` uses it for whatever has no entry
 * here.
 */
const LABELS: Partial<Record<string, MessageId>> = {
    [General.AWAY]: 'status_dropdown.set_away',
    [General.DND]: 'status_dropdown.set_dnd',
    [General.ONLINE]: 'status_dropdown.set_online',
    [General.OUT_OF_OFFICE]: 'status_dropdown.set_ooo',
};

/**
 * Any status without an entry is labelled as offline, so an unknown value from the server still
 * gets a text.
 */
const getLabelId = (status: string): MessageId => LABELS[status] ?? 'status_dropdown.set_offline';

const StatusLabel = ({status}: {status: string}) => <IntlText id={getLabelId(status)} />;

/**
 * The order is that of the menu, and the chosen index refers to it. Out of office is missing, so
 * it can be shown as the current status but not picked here.
 */
const CHOICES: readonly ChosenStatus[] = ['online', 'away', 'dnd', 'offline'];

/**
 * The status of the signed-in user, such as "Online" or "Away". A press opens a menu to change it. A change also ends
 * automatic replies, after a confirmation.
 */
export function StatusRow({userId}: {userId: string}) {
    const text = useText();
    const dispatch = useDispatch();
    // A user whose status is not in the store counts as offline.
    const current = useSelector(state => getStatusForUserId(state, userId)) ?? General.OFFLINE;

    // Rejecting the confirmation ends the change before anything is sent.
    const change = async (status: ChosenStatus) => {
        if (current === General.OUT_OF_OFFICE) {
            closeSettingsSideMenu();
            // The drawer was closed just before, so the question does not appear on top of it.
            if (!(await confirmOutOfOfficeDisabled(text, status))) {
                return;
            }
        }
        // A failure comes back as a value and is told to the user. There is nothing to undo,
        // because this component keeps no copy of the status.
        const {error} = await dispatch(setStatus({user_id: userId, status}));
        if (error) {
            tell({text: 'mobile.server_ping_failed', error});
        }
    };
    const choose = () => {
        // While the user is out of office no option is marked as selected, since no choice equals
        // the current status.
        const options = CHOICES.map(status => ({
            text: text(`mobile.set_status.${status}`),
            leading: <UserStatusIcon status={status} />,
            isSelected: status === current,
        }));
        // Index 2 gives "dnd", for example. The fallback covers an index outside the list, for
        // which the lookup is undefined.
        showBottomSheetWithOptions({options}, index => change(CHOICES[index] ?? 'online'));
    };
    return (
        <Row
            leading={<UserStatusIcon status={current} />}
            title={<StatusLabel status={current} />}
            // The icon says the same.
            aria-label={text(getLabelId(current))}
            onPress={choose}
            testID="settings_sidebar.status"
        />
    );
}
