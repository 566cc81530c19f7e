import type { App } from './app';

/** What must not outlive a session. */
const sessionKeys = ['secure:tavolex_secure_', 'tavolex_cached_user_json_v1'];

/** What the device still holds of a session that has ended: a token, a user's record, or anything that names him. */
export async function tracesOfSession(app: App, email: string): Promise<string[]> {
  const stored = await app.page.evaluate(() => ({ ...localStorage }) as Record<string, string>);
  return Object.entries(stored)
    .filter(([key, text]) => sessionKeys.some((start) => key.startsWith(start)) || text.includes(email))
    .map(([key]) => key);
}
