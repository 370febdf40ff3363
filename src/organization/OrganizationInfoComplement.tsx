import { useEffect, useEffectEvent, useState } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { ErrorBox } from "#/account/ErrorBox";
import { useSignOut } from "#/account/authSection";
import { useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { TextButton } from "#/design/buttons/TextButton";
import { AppKeyboardAvoidingView } from "#/design/page/AppKeyboardAvoidingView";
import { AppTextInput } from "#/design/inputs/AppTextInput";
import { wait } from "#/platform/scheduling/wait";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { readNothing } from "#/services/answerReaders";
import { askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import type { Id, Organization } from "#/services/records";
import { useAppText } from "#/texts/appText";
import {
  selectAvailableOrganizations,
  selectIsMdmLoggedIn,
  selectUserInfo,
} from "./accountSection";
import { GateScreen, useFinishLoading } from "./GateScreen";
import { fetchOrganizationsAfterChange } from "./fetchOrganizations";

/** Gives the organization a name. Resolves with true once the refetched list has it. */
async function nameOrganization(organizationId: Id, name: string): Promise<boolean> {
  const answer = await askBackend(ApiEndpoints.completeOrganization(organizationId), readNothing, {
    method: Methods.POST,
    data: { name },
  });
  // The name may have been saved even if the response got lost. The list shows that.
  if (!answer.ok && answer.why !== "unreachable") return false;
  await fetchOrganizationsAfterChange();
  const organizations = selectAvailableOrganizations(getStore().getState());
  return !organizations.some((one) => one.id === organizationId && !one.name);
}

/** A personal organization is named after its owner. */
function getOwnersName({ type }: Organization): string {
  const { firstname, lastname } = selectUserInfo(getStore().getState()) ?? {};
  return type === "Team" ? "" : `${firstname ?? ""} ${lastname ?? ""}`.trim();
}

/** Limits only the automatic naming; after a press on the button the user waits for the answer. */
const LONGEST_OWN_NAMING_MS = 3000;
const LONGEST_NAMING_MS = 8000;

interface OrganizationInfoComplementProps {
  organization: Organization;
  /** Opens the app without a name. The next start asks again. */
  onLater: () => void;
}

/** Names the organization after its owner, or asks for a name. Needs a new `key` for another organization. */
export function OrganizationInfoComplement({
  organization,
  onLater,
}: OrganizationInfoComplementProps) {
  const [ownersName] = useState(() => getOwnersName(organization));
  const [name, setName] = useState(ownersName);
  const [isBusy, setIsBusy] = useState(ownersName !== "");
  const [isAsking, setIsAsking] = useState(ownersName === "");
  const [hasFailed, setHasFailed] = useState(false);
  const isMdmLoggedIn = useAppSelector(selectIsMdmLoggedIn);
  const { signOutAndClearData } = useSignOut();
  const notNow = useAppText("notNow");
  const trimmed = name.trim();
  useFinishLoading(isAsking);

  const end = (isNamed: boolean) => {
    setIsBusy(false);
    setHasFailed(!isNamed);
    if (!isNamed) setIsAsking(true);
  };
  const endOwnNaming = useEffectEvent((isNamed: boolean | void) =>
    isNamed === undefined ? onLater() : end(isNamed),
  );
  useEffect(() => {
    if (!ownersName) return;
    const naming = nameOrganization(organization.id, ownersName);
    void Promise.race([naming, wait(LONGEST_OWN_NAMING_MS)]).then(endOwnNaming);
  }, [organization.id, ownersName]);

  const submit = async () => {
    if (isBusy || !trimmed) return;
    setIsBusy(true);
    setHasFailed(false);
    const naming = nameOrganization(organization.id, trimmed);
    end((await Promise.race([naming, wait(LONGEST_NAMING_MS)])) === true);
  };

  return (
    <AppKeyboardAvoidingView keyboardVerticalOffset={0}>
      <GateScreen
        title={useAppText("userInfoComplement_header")}
        onBack={isMdmLoggedIn ? undefined : () => signOutAndClearData()}
      >
        <ScrollView contentContainerStyle={styles.form} keyboardShouldPersistTaps="handled">
          <AppTextSecondary style={styles.description}>
            {useAppText("userInfoComplement_description")}
          </AppTextSecondary>
          <AppTextInput
            label={useAppText("organizationNameLabel")}
            value={name}
            onChangeText={setName}
            autoCapitalize="words"
            autoComplete="name"
            textContentType="name"
            returnKeyType="next"
            submitBehavior="submit"
            onSubmitEditing={() => void submit()}
          />
          <View style={styles.error}>
            <ErrorBox messageKey={hasFailed ? "clinicUnknownError" : undefined} />
          </View>
          <CallToActionButton
            text={useAppText("continue")}
            loading={isBusy}
            disabled={!trimmed}
            onPress={submit}
          />
          {hasFailed && (
            <TextButton
              text={notNow}
              buttonVariation="secondary"
              disabled={isBusy}
              onPress={onLater}
            />
          )}
        </ScrollView>
      </GateScreen>
    </AppKeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({
  form: {
    paddingHorizontal: designSystemSizes.layout.gutter,
    paddingBottom: 32,
    gap: 24,
  },
  description: { color: atomColors.N70DavysGray },
  // A hidden box leaves no gap of its own.
  error: { marginVertical: -12 },
});
