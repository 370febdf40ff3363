import { useRef, useState } from "react";
import type { TextInput } from "react-native";
import { ErrorText } from "#/design/page/ErrorText";
import { useOneAtATime } from "#/design/buttons/useOneAtATime";
import { reloadUserInfo } from "#/account/setup/reloadUserInfo";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { AppTextInput } from "#/design/inputs/AppTextInput";
import { Page } from "#/design/page/Page";
import { AppTextSecondary } from "#/design/text/AppText";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { readNothing } from "#/services/answerReaders";
import { askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import type { UserInfo } from "#/services/records";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppText } from "#/texts/appText";
import { isProfileComplete } from "./profileRules";

type ProfileFields = Pick<UserInfo, "firstname" | "lastname" | "organization">;

/** Resolves with true once the backend has the fields and the updated record is stored. */
async function save(data: ProfileFields): Promise<boolean> {
  const options = { method: Methods.PUT, data };
  const answer = await askBackend(ApiEndpoints.userInfo(), readNothing, options);
  if (!answer.ok) return false;
  amplitudeLogger.logAccountSetupUserInfoCompleted();
  return reloadUserInfo();
}

interface UserInfoComplementProps {
  userInfo: UserInfo;
  shouldCollectOrganization: boolean;
  onCompleted: () => void;
}

export function UserInfoComplement(props: UserInfoComplementProps) {
  const { userInfo, shouldCollectOrganization, onCompleted } = props;
  const [firstname, setFirstname] = useState(userInfo.firstname ?? "");
  const [lastname, setLastname] = useState(userInfo.lastname ?? "");
  const [organization, setOrganization] = useState(userInfo.organization ?? "");
  const [hasFailed, setHasFailed] = useState(false);
  const lastnameField = useRef<TextInput>(null);
  const organizationField = useRef<TextInput>(null);
  const { run, busy } = useOneAtATime();
  const organizationLabel = useAppText("organization");
  const isComplete = isProfileComplete(
    { firstname, lastname, organization },
    shouldCollectOrganization,
  );

  const handleUserInfoComplementConfirm = () =>
    run(async () => {
      if (!isComplete) return;
      setHasFailed(false);
      const isSaved = await save({
        firstname: firstname.trim(),
        lastname: lastname.trim(),
        ...(shouldCollectOrganization && { organization: organization.trim() }),
      });
      if (isSaved) onCompleted();
      else setHasFailed(true);
    });

  const field = { autoCapitalize: "words", submitBehavior: "submit", disabled: busy } as const;
  return (
    <Page isForm title={useAppText("userInfoComplement_header")}>
      <AppTextSecondary>{useAppText("userInfoComplement_description")}</AppTextSecondary>
      <AppTextInput
        {...field}
        label={useAppText("firstname")}
        value={firstname}
        onChangeText={setFirstname}
        autoComplete="given-name"
        textContentType="name"
        returnKeyType="next"
        onSubmitEditing={() => lastnameField.current?.focus()}
      />
      <AppTextInput
        {...field}
        textInputRef={lastnameField}
        label={useAppText("lastname")}
        value={lastname}
        onChangeText={setLastname}
        autoComplete="family-name"
        textContentType="familyName"
        returnKeyType="next"
        onSubmitEditing={() =>
          shouldCollectOrganization
            ? organizationField.current?.focus()
            : handleUserInfoComplementConfirm()
        }
      />
      {shouldCollectOrganization && (
        <AppTextInput
          {...field}
          textInputRef={organizationField}
          label={organizationLabel}
          value={organization}
          onChangeText={setOrganization}
          autoComplete="organization"
          textContentType="organizationName"
          returnKeyType="done"
          onSubmitEditing={handleUserInfoComplementConfirm}
        />
      )}
      <CallToActionButton
        text={useAppText("save")}
        loading={busy}
        disabled={!isComplete}
        onPress={handleUserInfoComplementConfirm}
      />
      <ErrorText messageKey={hasFailed ? "clinicUnknownError" : undefined} />
    </Page>
  );
}
