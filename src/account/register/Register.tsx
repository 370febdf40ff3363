/*
 * Chooses between the two registration steps by the route's parameters, or leaves for the login
 * when single sign-on is forced. Both steps are the same route with different parameters, so going
 * back from the password leads to the address.
 */
import { type RouteProp, useNavigation, useRoute } from "@react-navigation/native";
import { useEffect } from "react";
import { isValidEmail, normalizeEmail } from "#/services/emailAddress";
import { toLogin } from "#/account/signIn/toLogin";
import { useForcedSso } from "#/account/sso/useForcedSso";
import type { AppNavigation, RouteParams } from "#/routes/params";
import { RegisterEmailStep } from "./RegisterEmailStep";
import { RegisterPasswordStep } from "./RegisterPasswordStep";

/** Makes a new account in two steps, each a screen of its own. */
export function Register() {
  const navigation = useNavigation<AppNavigation>();
  const { email, step } = useRoute<RouteProp<RouteParams, "Register">>().params ?? {};
  const isForced = useForcedSso();

  useEffect(() => {
    if (!isForced) return;
    // An address that is missing or invalid is dropped, and the login then opens without one.
    const address = normalizeEmail(email ?? "");
    toLogin(navigation, isValidEmail(address) ? address : undefined);
  }, [isForced, email, navigation]);

  // Nothing but a plain false shows a form. With true the effect above is leaving, and an
  // undefined value would neither leave nor show a form too early.
  if (isForced !== false) return null;
  // Any other step, or none, starts with the address.
  return step === "password" ? (
    <RegisterPasswordStep email={normalizeEmail(email ?? "")} />
  ) : (
    <RegisterEmailStep givenEmail={email} />
  );
}
