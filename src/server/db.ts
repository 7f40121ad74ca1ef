import { NotificationData } from './data/notifications.ts';

/**
 * The data access that all route modules share, made anew for each request over the bound database. Its operations
 * stand in `data/`, one file for each family of tables.
 */
export class KelumiDatabase extends NotificationData {}
