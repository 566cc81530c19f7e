import { randomBytes, randomInt } from 'node:crypto';
import { newId } from '../core/store';
import { minuteMs } from '../core/time';

/** "reset" stands for the right to set a new password, once. */
type CodePurpose = 'registration' | 'forgot_password' | 'reset';

export interface Code {
  id: string;
  purpose: CodePurpose;
  /** Undefined when the number has no account. */
  userId: string | undefined;
  code: string;
  expiresAtMs: number;
  triesLeft: number;
  /** False when the code was part of the server's reply, and never sent to a person. */
  isSent: boolean;
}

const lifeMs = 10 * minuteMs;
const tries = 5;

/** One-time codes and links. Nothing leaves the sandbox: tests read here what would have been sent. */
export class Codes {
  private codes: Code[] = [];

  constructor(private readonly now: () => number) {}

  /** A new six-digit code. An earlier one with the same id dies. */
  send(purpose: CodePurpose, userId: string | undefined, id = newId()): Code {
    const code = String(randomInt(1_000_000)).padStart(6, '0');
    return this.add({ purpose, userId, id, code, isSent: userId !== undefined });
  }

  /** A secret too long to guess that allows one new password. */
  allowReset(userId: string, isSent: boolean): string {
    const code = randomBytes(24).toString('base64url');
    return this.add({ purpose: 'reset', userId, id: code, code, isSent }).code;
  }

  private add(code: Omit<Code, 'expiresAtMs' | 'triesLeft'>): Code {
    const added = { ...code, expiresAtMs: this.now() + lifeMs, triesLeft: tries };
    this.codes = [...this.codes.filter((one) => one.id !== code.id), added];
    return added;
  }

  find(purpose: CodePurpose, id: string): Code | undefined {
    return this.codes.find((one) => one.purpose === purpose && one.id === id);
  }

  /** The user whose code this is, else undefined. A right code is used up. */
  redeem(purpose: CodePurpose, id: string, typed: string): string | undefined {
    const code = this.find(purpose, id);
    if (!code || code.expiresAtMs <= this.now() || code.triesLeft === 0) return undefined;
    code.triesLeft -= 1;
    if (code.code !== typed.trim()) return undefined;
    this.codes = this.codes.filter((one) => one !== code);
    return code.userId;
  }

  sent(): Code[] {
    return this.codes.filter((one) => one.isSent);
  }

  clear(): void {
    this.codes = [];
  }
}
