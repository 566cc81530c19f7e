import { ids } from '@/platform/ids';
import type { CrewCredentials } from './types';

/** Each number from 0 up to the limit as likely as the others. */
function randomBelow(limit: number): number {
  const fair = 65_536 - (65_536 % limit);
  for (;;) {
    const [high = 0, low = 0] = ids.randomBytes(2);
    const drawn = high * 256 + low;
    if (drawn < fair) return drawn % limit;
  }
}

/** For the first sign-in. Easy to read out, and different each time. */
export const generateCrewPassword = (): string =>
  `Tavol${1000 + randomBelow(9000)}${[36, 36, 36].map((limit) => randomBelow(limit).toString(36)).join('')}`;

export const credentialsMessage = ({ name, loginId, password, kitchenName }: CrewCredentials): string =>
  [
    'Tavolex Crew App Credentials',
    '',
    `Name: ${name}`,
    `Login: ${loginId}`,
    `Password: ${password}`,
    `Kitchen: ${kitchenName}`,
    '',
    'Install/open the Tavolex Crew App and sign in with this login and password.',
  ].join('\n');
