import { useAppSelector } from "#/state/storeAccess";
import { selectUserInfo } from "#/organization/accountSection";
import { CodeVerification, type CodeVerificationProps } from "./CodeVerification";

type CodeVerificationHocProps = Omit<CodeVerificationProps, "email"> & { email?: string };

/** The code step of every flow. Without an address of its own it uses that of the signed-in user. */
export function CodeVerificationHoc({ email, ...props }: CodeVerificationHocProps) {
  const ownEmail = useAppSelector(selectUserInfo)?.email;
  const address = email ?? ownEmail;
  if (email === undefined && !address) return null;
  return <CodeVerification {...props} email={address ?? ""} />;
}
