/**
 * Describes a custom emoji; only id, name and creator are required.
 */
export interface CustomEmojiRecord {
    id: string;
    name: string;
    creator_id: string;
    create_at?: number;
    update_at?: number;
    delete_at?: number;
}
