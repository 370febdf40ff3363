/*
 * Issues and checks the tokens of signed-in users, all in memory. Signing in begins a session,
 * known by its refresh token, and gives a short-lived access token that points to it; renewing
 * adds another access token to the same session. An access token counts only while its session
 * exists, so deleting the session ends all its tokens at once. Users are looked up in the state
 * each time, so a deactivated user is shut out immediately. Tests can shorten or refuse tokens
 * through rules.
 */
import { randomBytes } from "node:crypto";
import type { AuthResult, IsoDate } from "../src/services/records";
import type { UserRecord } from "./content/users";
import type { State } from "./state";

interface Session {
  userId: string;
  refreshToken: string;
}
interface Access {
  session: Session;
  expiresAt: number;
}

/** How tokens behave for one user or for all, as set by a test. */
interface TokenRules {
  accessSeconds?: number;
  rejectRefresh?: boolean;
}

type Grant = Required<Pick<AuthResult, "token" | "refreshToken" | "roles">> & {
  tokenExpiryDate: IsoDate;
};

const newToken = () => randomBytes(24).toString("base64url");

export class Sessions {
  /**
   * By access token. Expired entries stay, so that end() can still find their session.
   */
  private access = new Map<string, Access>();
  /**
   * By refresh token, which stays the same for the whole session.
   */
  private sessions = new Map<string, Session>();
  /**
   * By user ID; the key undefined holds the rules for all users.
   */
  private rules = new Map<string | undefined, TokenRules>();

  constructor(private readonly state: State) {}

  begin(user: UserRecord): Grant {
    const session = { userId: user.id, refreshToken: newToken() };
    this.sessions.set(session.refreshToken, session);
    return this.grant(session, user);
  }

  /** A new access token; undefined if the refresh token is invalid. */
  renew(refreshToken: string): Grant | undefined {
    const session = this.sessions.get(refreshToken);
    const user = session && this.activeUser(session);
    if (!session || !user) return undefined;
    // Deletes the session as well, so access tokens it has already given stop working too.
    if (this.rule(user.id, "rejectRefresh")) {
      this.sessions.delete(refreshToken);
      return undefined;
    }
    return this.grant(session, user);
  }

  userOf(token: string | undefined): UserRecord | undefined {
    const access = token === undefined ? undefined : this.access.get(token);
    if (
      !access ||
      access.expiresAt <= Date.now() ||
      !this.sessions.has(access.session.refreshToken)
    )
      return undefined;
    return this.activeUser(access.session);
  }

  /** Ends the token's session, even if the token has expired. */
  end(token: string | undefined): void {
    const access = token === undefined ? undefined : this.access.get(token);
    if (access) this.sessions.delete(access.session.refreshToken);
  }

  endAllOf(userId: string): void {
    // Deleting entries while iterating over a Map is allowed and skips none of the others.
    for (const session of this.sessions.values()) {
      if (session.userId === userId) this.sessions.delete(session.refreshToken);
    }
  }

  expireAccess(userId: string | undefined): void {
    for (const access of this.access.values()) {
      // Only the access tokens expire. The sessions stay, so the refresh tokens can still get new
      // ones.
      if (userId === undefined || access.session.userId === userId) access.expiresAt = 0;
    }
  }

  setRules(userId: string | undefined, rules: TokenRules): void {
    // Merges with earlier rules: setting rejectRefresh leaves accessSeconds as it was.
    this.rules.set(userId, { ...this.rules.get(userId), ...rules });
  }

  reset(): void {
    this.access.clear();
    this.sessions.clear();
    this.rules.clear();
  }

  /** The sessions as JSON. Access tokens aren't saved, since the app renews them. */
  saved(): string {
    return JSON.stringify([...this.sessions]);
  }

  restore(saved: string): void {
    try {
      // If parsing fails, nothing is assigned and the present sessions remain.
      this.sessions = new Map(JSON.parse(saved) as [string, Session][]);
    } catch {
      // The file is incomplete, so users have to sign in again.
    }
  }

  private rule<Name extends keyof TokenRules>(userId: string, name: Name): TokenRules[Name] {
    // Each rule falls back on its own. A user's false or 0 still wins over the rule for all, since
    // only a missing value falls through.
    return this.rules.get(userId)?.[name] ?? this.rules.get(undefined)?.[name];
  }

  private activeUser(session: Session): UserRecord | undefined {
    return this.state.users.find((user) => user.id === session.userId && !user.isDeactivated);
  }

  private grant(session: Session, user: UserRecord): Grant {
    const token = newToken();
    // An hour unless a rule says otherwise. With accessSeconds 0 the token is expired from the
    // start, because userOf needs a time later than now.
    const expiresAt = Date.now() + (this.rule(user.id, "accessSeconds") ?? 3600) * 1000;
    this.access.set(token, { session, expiresAt });
    return {
      token,
      refreshToken: session.refreshToken,
      tokenExpiryDate: new Date(expiresAt).toISOString(),
      roles: user.roles,
    };
  }
}
