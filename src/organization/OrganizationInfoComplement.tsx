import { useEffect, useEffectEvent, useState } from "react";
import { ScrollView, StyleSheet } from "react-native";
import { useSignOut } from "#/account/authSection";
import { useAppSelector } from "#/core/state/storeAccess";
import { getStore } from "#/core/state/storeHandle";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { InfoBox } from "#/design/cards/InfoBox";
import { AppKeyboardAvoidingView } from "#/design/headers/AppKeyboardAvoidingView";
import { AppTextInput } from "#/design/inputs/AppTextInput";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { callLmrApi, Methods } from "#/services/backendClient";
import type { Organization } from "#/services/records";
import { useAppText } from "#/texts/appText";
import {
  selectAvailableOrganizations,
  selectIsMdmLoggedIn,
  selectUserInfo,
} from "./accountSection";
import { GateScreen, useFinishLoading } from "./GateScreen";
import { fetchOrganizationsAfterChange } from "./useFetchOrganizationsAndRelatedInfo";

/** Gives the organization its name. True once the fresh list carries it. */
async function nameOrganization(organizationId: number, name: string): Promise<boolean> {
  try {
    const response = await callLmrApi(ApiEndpoints.completeOrganization(organizationId), {
      method: Methods.POST,
      data: { name },
    });
    if (!response.ok) return false;
    await fetchOrganizationsAfterChange();
  } catch {
    return false;
  }
  const organizations = selectAvailableOrganizations(getStore().getState());
  return !organizations.some((one) => one.id === organizationId && !one.name);
}

/** Asks the owner for the name of the organization; a personal one takes the owner's own name. */
export function OrganizationInfoComplement({ organization }: { organization: Organization }) {
  const [name, setName] = useState("");
  const [isBusy, setIsBusy] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const [isAsking, setIsAsking] = useState(false);
  const isMdmLoggedIn = useAppSelector(selectIsMdmLoggedIn);
  const { signOutAndClearData } = useSignOut();
  const error = useAppText("clinicUnknownError");
  const trimmed = name.trim();
  useFinishLoading(isAsking);

  const submit = async (chosen: string) => {
    if (isBusy || !chosen) return;
    setIsBusy(true);
    setHasFailed(false);
    const isNamed = await nameOrganization(organization.id, chosen);
    setHasFailed(!isNamed);
    setIsBusy(false);
    if (!isNamed) setIsAsking(true);
  };

  const begin = useEffectEvent(() => {
    const { firstname, lastname } = selectUserInfo(getStore().getState()) ?? {};
    const fullName = `${firstname ?? ""} ${lastname ?? ""}`.trim();
    const namesItself = organization.type !== "Team" && fullName !== "";
    setName(namesItself ? fullName : "");
    if (namesItself) void submit(fullName);
    else setIsAsking(true);
  });
  useEffect(() => begin(), [organization.id]);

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
            onSubmitEditing={() => void submit(trimmed)}
          />
          <InfoBox text={hasFailed ? error : undefined} hide={!hasFailed} backgroundColor="R10" />
          <CallToActionButton
            text={useAppText("continue")}
            loading={isBusy}
            disabled={!trimmed}
            onPress={() => submit(trimmed)}
          />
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
});
