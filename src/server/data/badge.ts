import type { Connection } from './connection.ts';
import { activePlanSql, hasPlan } from './plans.ts';

/** A SQL expression that is 1 if the aliased user has an active creator badge, else 0. */
export const badgeSql = (userAlias: string): string => `EXISTS (${activePlanSql('creatorBadge', `${userAlias}.id`, 'unixepoch() * 1000')})`;

export const hasActiveCreatorBadge = (db: Connection, userId: string): Promise<boolean> => hasPlan(db, userId, 'creatorBadge');
