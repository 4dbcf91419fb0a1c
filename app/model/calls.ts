import type {UserRecord} from '@/model/users/types';

export interface CallParticipant {
    id: string;
    muted: boolean;
    isTalking: boolean;
    profile?: UserRecord;
}

export interface VoiceCall {
    participants: Record<string, CallParticipant>;
    channelId: string;
    startTime: number;
    speakers?: string[];
    /** The user who shares a screen, or empty. */
    screenOn?: string;
    threadId: string;
}
