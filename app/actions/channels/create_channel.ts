import {type ActionResult, type AsyncAction, callServer, IF_LOST, withRetry} from '@/actions/server_call';
import {addChannelToCategory, addChannelToInitialCategory} from '@/actions/sidebar/place_channel';
import {loadRolesIfNeeded} from '@/actions/users/roles';
import type {ChannelRecord} from '@/model/channels/types';
import {cleanUpUrlable} from '@/model/channels/urlable';
import {General} from '@/model/general';
import {getRoleNames} from '@/model/roles/roles';
import {isPermanentError} from '@/model/server_error';
import {type Action, batchActions} from '@/store/actions';
import {getAllChannels, getMyChannelMember} from '@/store/selectors/channels/channels';
import {getCurrentUserId} from '@/store/selectors/current';
import type {Thunk} from '@/store/store';
import {generateId} from '@/utils/generate_id';
import {buildMembership} from './channel_members';
import {setChannelDisplayName} from './channel_view';
import {handleSelectChannel, startNavigation} from './switch_channel';

const {CHANNEL_USER_ROLE, CHANNEL_ADMIN_ROLE} = General;

/** Creates a channel and adds it to the sidebar, without opening it. `userId` is the signed-in user. */
export const createChannel =
    (channel: Partial<ChannelRecord>, userId: string): AsyncAction<ChannelRecord> =>
    async (dispatch, getState) => {
        const request = callServer(client => client.createChannel(channel), {onFailure: 'CREATE_CHANNEL_FAILURE'});
        const result = await dispatch(withRetry(request, IF_LOST));
        if (result.data) {
            const actions: Action[] = [];
            if (!getAllChannels(getState())[result.data.id]) {
                actions.push({type: 'RECEIVED_CHANNEL', data: result.data});
            }
            if (!getMyChannelMember(getState(), result.data.id)) {
                const data = buildMembership(result.data, userId, `${CHANNEL_USER_ROLE} ${CHANNEL_ADMIN_ROLE}`);
                actions.push({type: 'RECEIVED_MY_CHANNEL_MEMBER', data});
                dispatch(loadRolesIfNeeded(getRoleNames([data])));
            }
            dispatch(batchActions([...actions, {type: 'CREATE_CHANNEL_SUCCESS'}]));
            dispatch(addChannelToInitialCategory(result.data));
        }
        return result;
    };

/** Builds the name used in URLs, or a random one if the display name has no character that URLs allow. */
export const generateChannelNameFromDisplayName = (displayName: string): string =>
    cleanUpUrlable(displayName) || generateId();

/** For comparing display names. Phone keyboards add a space after a word that they have suggested. */
const normalizeName = (displayName: string) => displayName.trim().toLowerCase();

type Draft = Pick<ChannelRecord, 'team_id' | 'display_name' | 'purpose' | 'header' | 'type'>;

/**
 * Creates a channel. Renamed channels keep their URL name, so the one for a free display name can be taken. The new
 * channel then gets a random one.
 */
const createChannelWithUrl =
    (draft: Draft): AsyncAction<ChannelRecord> =>
    async (dispatch, getState) => {
        const userId = getCurrentUserId(getState());
        const name = generateChannelNameFromDisplayName(draft.display_name);
        const result = await dispatch(createChannel({name, ...draft}, userId));
        if (result.data || !isPermanentError(result.error)) {
            return result;
        }
        const findHolder = callServer(client => client.getChannelByName(draft.team_id, name, true), {report: false});
        const {data: holder} = await dispatch(findHolder);
        if (holder && normalizeName(holder.display_name) !== normalizeName(draft.display_name)) {
            return dispatch(createChannel({name: generateId(), ...draft}, userId));
        }
        return result;
    };

/**
 * Creates a channel, and opens it unless the user has opened another one or gone on writing meanwhile, or `isWanted`
 * returns false. `categoryId` is the sidebar category to add it to.
 */
export const handleCreateChannel =
    (draft: Draft, categoryId?: string, isWanted?: () => boolean): Thunk<Promise<ActionResult<ChannelRecord>>> =>
    async dispatch => {
        const isLatest = dispatch(startNavigation(isWanted));
        const result = await dispatch(createChannelWithUrl(draft));
        if (result.data) {
            const {id} = result.data;
            if (isLatest()) {
                dispatch(setChannelDisplayName(draft.display_name));
                dispatch(handleSelectChannel(id));
            }
            if (categoryId) {
                dispatch(addChannelToCategory(categoryId, id));
            }
        }
        return result;
    };
