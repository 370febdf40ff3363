/*
 * Registers the endpoints for accounts, from registration and verification codes to passwords,
 * invitations and settings. Handlers of `api.user` get the user's record as `me` and change it in
 * place, while those of `api.open` find a user themselves if they need one. Problems are thrown as
 * a `Refusal`. Where a code guards a change, it is dropped only after the other checks have
 * passed, so a request that fails one of them doesn't use it up.
 */
import {
  addressOf,
  createUser,
  deleteUser,
  findUser,
  infoOf,
  isAddress,
  isForcedDomain,
  passwordRefusal,
  pendingInvitations,
} from "../accounts";
import type { Backend } from "../backend";
import type { UserRecord } from "../content/users";
import { Refusal } from "../http/refusal";
import { type CodeType, codeTypes } from "../verificationCodes";
import type { Call } from "./call";
import type { Endpoints } from "./endpoints";

export function accountEndpoints(api: Endpoints, { state, sessions, codes }: Backend): void {
  api.open("GET /api/user/is-username-available", (call) => {
    const name = call.query("username");
    if (!name?.trim()) throw new Refusal(400);
    return !findUser(state, name);
  });

  api.open("POST /api/account/register", (call) => {
    // `true` lets blank texts through, so that the checks below decide about them and can give a
    // reason instead of a bare 400.
    const [email, password] = [addressOf(call.text("email", true)), call.text("password", true)];
    if (!isAddress(email)) throw Refusal.because(400, "InvalidEmail");
    if (isForcedDomain(state, email)) throw Refusal.because(400, "OrganizationSsoRequired");
    if (findUser(state, email)) throw Refusal.because(409, "UserAlreadyExists");
    checkPassword(password);
    createUser(state, email, { password });
  });

  function checkPassword(password: string): void {
    const reason = passwordRefusal(password);
    if (reason) throw Refusal.because(400, reason);
  }

  function checkCode(email: string, type: CodeType, code: string): void {
    const reason = codes.refusal(email, type, code);
    if (reason) throw Refusal.because(400, reason);
  }

  /** The address and the purpose of a code. Some purposes need a signed-in user. */
  function codeRequest(call: Call): { email: string; type: CodeType } {
    const type = call.oneOf("type", codeTypes);
    const user = type === "DeleteAccount" || type === "UpdateEmail" ? api.userOf(call) : undefined;
    // To delete an account, the code goes to the account's own address, and one in the body is
    // ignored. `UpdateEmail` takes the address from the body, because that is the new one.
    const email = type === "DeleteAccount" ? user?.email : call.text("email", true);
    if (email === undefined || !isAddress(addressOf(email)))
      throw Refusal.because(400, "InvalidEmail");
    return { email: addressOf(email), type };
  }

  function mailCode(call: Call): void {
    const { email, type } = codeRequest(call);
    // Doesn't reveal which addresses have an account.
    if (type !== "ResetPassword" || findUser(state, email)?.email) codes.mail(email, type);
  }
  api.open("POST /api/account/verification-code", mailCode);
  api.open("POST /api/account/verification-code/resend", mailCode);

  api.open("POST /api/account/verification-code/verify", (call) => {
    const email = call.optionalText("email") ?? sessions.userOf(call.accessToken)?.email ?? "";
    const reason = codes.refusal(
      addressOf(email),
      call.oneOf("type", codeTypes),
      call.text("code", true),
    );
    // A refused code is a normal answer here, not an error status. The code isn't dropped, as the
    // endpoint that acts on it checks it again.
    return reason ? { success: false, errorFeedbackKey: reason } : { success: true };
  });

  api.user("POST /api/account/confirm-email", (call, me) => {
    const email = addressOf(call.text("email", true));
    // The address in the body has to be the account's current one. Otherwise a code for one
    // address could mark another as confirmed.
    if (me.email === undefined || addressOf(me.email) !== email)
      throw Refusal.because(400, "InvalidEmail");
    checkCode(email, "ConfirmEmail", call.text("verificationCode", true));
    codes.drop(email, "ConfirmEmail");
    me.isEmailConfirmed = true;
  });

  api.user("PUT /api/user/email", (call, me) => {
    const email = addressOf(call.text("email", true));
    if (!isAddress(email)) throw Refusal.because(400, "InvalidEmail");
    const holder = findUser(state, email);
    // The address may already belong to this very user, so just another holder is a conflict.
    if (holder && holder !== me) throw Refusal.because(409, "EmailAlreadyLinked");
    checkCode(email, "UpdateEmail", call.text("code", true));
    codes.drop(email, "UpdateEmail");
    // A user name with an `@` is taken for an address and follows the change; one such as `anna`
    // stays.
    if (me.username.includes("@")) me.username = email;
    me.email = email;
    me.isEmailConfirmed = true;
  });

  api.open("POST /api/account/password-reset/app", (call) => {
    const [email, password] = [addressOf(call.text("email", true)), call.text("password", true)];
    checkCode(email, "ResetPassword", call.text("verificationCode", true));
    checkPassword(password);
    const user = findUser(state, email);
    // Reported as a problem with the code, so the reply doesn't say that the account is missing.
    if (!user) throw Refusal.because(400, "InvalidVerificationCode");
    codes.drop(email, "ResetPassword");
    setPassword(user, password);
  });

  function setPassword(user: UserRecord, password: string): void {
    user.password = password;
    delete user.hasPassword;
  }

  api.user("POST /api/account/changePassword", (call, me) => {
    const [current, password] = [
      call.text("currentPassword", true),
      call.text("newPassword", true),
    ];
    // An account without a password gets the same 401 as a wrong current password, so this
    // endpoint can't give it a first one.
    if (me.password === undefined || me.password !== current) throw new Refusal(401);
    checkPassword(password);
    setPassword(me, password);
  });

  api.user("PUT /api/account/email-marketing-consent", (call, me) => {
    const decision = call.oneOf("decision", ["granted", "denied"]);
    // Read just for the check: a missing or blank text is refused with 400, and the values aren't
    // kept.
    call.text("locale");
    call.text("country");
    me.isConsentingToEmailMarketing = decision === "granted";
  });

  api.user("POST /api/account/setup-completed", (_call, me) => {
    me.isAccountSetupCompleted = true;
  });

  api.user("POST /api/account/accept-invites", (_call, me) => {
    if (!me.email || !me.isEmailConfirmed) throw new Refusal(403);
    const accepted = pendingInvitations(state, me);
    for (const { clinicId } of accepted) {
      const organizationId = state.clinics.find((clinic) => clinic.id === clinicId)?.organizationId;
      if (organizationId === undefined) continue;
      // This check and the next one leave an existing membership and its role alone, so nobody is
      // turned into an `AppUser` where they have another role. Two clinics of one organization add
      // that organization once.
      if (!me.clinics.some((place) => place.clinicId === clinicId))
        me.clinics.push({ clinicId, role: "AppUser" });
      if (!me.organizations.some((place) => place.organizationId === organizationId)) {
        me.organizations.push({ organizationId, role: "ConnectedThroughClinic" });
      }
    }
    // Compares objects by identity, so `pendingInvitations` has to return the entries of
    // `state.invitations` themselves and not copies.
    state.invitations = state.invitations.filter((invitation) => !accepted.includes(invitation));
    delete me.hasPendingInvite;
  });

  api.user("DELETE /api/account", (call, me) => {
    if (!me.email || me.isClinicAccount || me.roles.some((role) => role !== "AppUser"))
      throw new Refusal(403);
    // The body is the code itself, not an object with fields, so `call.text` can't read it.
    if (typeof call.body !== "string") throw new Refusal(400);
    checkCode(addressOf(me.email), "DeleteAccount", call.body);
    codes.drop(addressOf(me.email), "DeleteAccount");
    // Comes before the deletion, so that no session is left for a user who is gone.
    sessions.endAllOf(me.id);
    deleteUser(state, me);
  });

  api.user("GET /api/account/feature-flags", (_call, me) => me.featureFlags ?? null);

  api.user("GET /api/User/info", (_call, me) => infoOf(state, me));

  api.user("PUT /api/User/info", (call, me) => {
    const changes = {
      firstname: call.text("firstname", true),
      lastname: call.text("lastname", true),
    };
    const organization = call.optionalText("organization");
    // The fields were read before this line, so an invalid one leaves the record unchanged.
    // `Object.assign` skips a source that is `false`, so an organization that wasn't sent stays,
    // while an empty text replaces it.
    Object.assign(me, changes, organization !== undefined && { organization });
    delete me.name;
  });

  api.user("GET /api/user/settings", (_call, me) => me.settings);

  const without = (settings: Record<string, string>, key: string) =>
    Object.entries(settings).filter(([name]) => name !== key);

  api.user("POST /api/user/settings", (call, me) => {
    const [key, value] = [call.text("key"), call.text("value", true)];
    // Takes out the old entry and puts the new one last: with `a` and `b` stored, saving `a` gives
    // `b`, `a`. The object is replaced, not changed.
    me.settings = Object.fromEntries([...without(me.settings, key), [key, value]]);
  });

  api.user("DELETE /api/user/settings", (call, me) => {
    const key = call.query("settingsKey");
    if (!key) throw new Refusal(400);
    me.settings = Object.fromEntries(without(me.settings, key));
  });
}
