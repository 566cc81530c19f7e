import { randomBytes } from 'node:crypto';
import { ApiError } from '../core/errors';
import { newId } from '../core/store';
import { type Claims, readToken, signToken } from './tokens';
import type { User } from './types';

interface TokenPair {
  accessToken: string;
  refreshToken: string;
}

export interface Session {
  id: string;
  userId: string;
  restaurantId: string;
  tokens: TokenPair;
  /** The refresh tokens before the one in `tokens`, and when each was replaced. */
  replacedAtMs: Map<string, number>;
  /** The newest refresh token that the device surely has: this one, or the access token beside it, has come in. */
  heldToken: string;
  /** Access tokens with a lower serial are withdrawn. */
  firstSerial: number;
  isRefreshWithdrawn: boolean;
  isEnded: boolean;
}

const fault = (code: string, message: string) => new ApiError(401, code, message);

export class Sessions {
  private readonly byId = new Map<string, Session>();
  private serial = 0;

  constructor(
    private readonly now: () => number,
    private readonly onEnd: (sessionId: string) => void,
  ) {}

  start(user: User, accessSeconds: number): TokenPair {
    const session: Session = {
      id: newId(),
      userId: user._id,
      restaurantId: user.restaurantId,
      tokens: { accessToken: '', refreshToken: '' },
      replacedAtMs: new Map(),
      heldToken: '',
      firstSerial: 0,
      isRefreshWithdrawn: false,
      isEnded: false,
    };
    this.byId.set(session.id, session);
    return this.renew(session, accessSeconds);
  }

  private renew(session: Session, accessSeconds: number): TokenPair {
    const iat = Math.floor(this.now() / 1000);
    const { id: sid, userId: sub, restaurantId: rid } = session;
    this.serial += 1;
    session.tokens = {
      accessToken: signToken({ sub, rid, sid, iat, exp: iat + accessSeconds, serial: this.serial }),
      refreshToken: randomBytes(32).toString('base64url'),
    };
    return session.tokens;
  }

  /** The session of a refresh token that still works. */
  ofRefreshToken(refreshToken: string, graceSeconds: number): Session {
    const session = [...this.byId.values()].find(
      (one) => one.tokens.refreshToken === refreshToken || one.replacedAtMs.has(refreshToken),
    );
    if (!session) throw fault('REFRESH_INVALID', 'Please sign in again.');
    if (session.isEnded || session.isRefreshWithdrawn) {
      throw fault('TOKEN_REVOKED', 'You were signed out. Please sign in again.');
    }
    if (refreshToken === session.tokens.refreshToken) session.heldToken = refreshToken;
    const replacedAtMs = session.replacedAtMs.get(refreshToken) ?? Number.POSITIVE_INFINITY;
    if (this.now() - replacedAtMs >= graceSeconds * 1000) {
      if (refreshToken !== session.heldToken) throw fault('REFRESH_INVALID', 'Please sign in again.');
      // The reply got lost, and the line with it for longer: the device has nothing else to come back with.
      session.replacedAtMs.delete(refreshToken);
    }
    return session;
  }

  /** The reply to a refresh can be lost, so a replaced token still answers the going pair for a while. */
  refresh(session: Session, refreshToken: string, accessSeconds: number): TokenPair {
    if (session.replacedAtMs.has(refreshToken)) return session.tokens;
    session.replacedAtMs.set(refreshToken, this.now());
    return this.renew(session, accessSeconds);
  }

  /** The running session of an access token, else a 401 that tells what is wrong with it. */
  ofAccessToken(accessToken: string | undefined): Session {
    if (!accessToken) throw fault('ACCESS_TOKEN_REQUIRED', 'Please sign in.');
    const claims = readToken(accessToken);
    if (!claims) throw fault('INVALID_TOKEN', 'Please sign in again.');
    const session = this.byId.get(claims.sid);
    if (!session || session.isEnded) {
      throw fault('SESSION_INVALIDATED', 'You were signed out. Please sign in again.');
    }
    if (accessToken === session.tokens.accessToken) session.heldToken = session.tokens.refreshToken;
    if (this.isWorn(claims, session)) throw fault('TOKEN_EXPIRED', 'The session has to be renewed.');
    return session;
  }

  private isWorn(claims: Claims, session: Session): boolean {
    return claims.exp * 1000 <= this.now() || claims.serial < session.firstSerial;
  }

  /** The session of an access token that may be expired; undefined when there is none. */
  ofOldAccessToken(accessToken: string | undefined): Session | undefined {
    return this.byId.get(readToken(accessToken ?? '')?.sid ?? '');
  }

  ofUser(userId: string): Session[] {
    return [...this.byId.values()].filter((session) => session.userId === userId && !session.isEnded);
  }

  end(session: Session): void {
    if (session.isEnded) return;
    session.isEnded = true;
    this.onEnd(session.id);
  }

  /** Ends the user's sessions, all but `kept`. */
  endAll(userId: string, kept?: Session): void {
    for (const session of this.ofUser(userId)) if (session !== kept) this.end(session);
  }

  withdrawAccess(session: Session): void {
    session.firstSerial = this.serial + 1;
  }

  clear(): void {
    for (const session of [...this.byId.values()]) this.end(session);
    this.byId.clear();
  }
}
