/*
 * Form that asks the backend for a demonstration, prefilled from the user's account. `fields` is
 * both the state of the inputs and the body of the request. A submit passes two checks,
 * completeness and the form of the email address, before anything is sent. On success the thanks
 * popup opens, and the screen is left once that popup has closed; on failure an alert appears and
 * the fields keep their contents.
 */
import { useNavigation } from "@react-navigation/native";
import { useRef, useState } from "react";
import { StyleSheet, type TextInput } from "react-native";
import { isValidEmail } from "#/services/emailAddress";
import { useOneAtATime } from "#/design/buttons/useOneAtATime";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { AppTextInput } from "#/design/inputs/AppTextInput";
import { Page } from "#/design/page/Page";
import { SubScreenHeaderText } from "#/design/text/AppText";
import { selectCurrentOrganization, selectUserInfo } from "#/organization/accountSection";
import { leaveScreen } from "#/routes/leaveScreen";
import type { AppNavigation } from "#/routes/params";
import { Routes, Tabs } from "#/routes/routes";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import type { DemoRequest } from "#/services/records";
import { readNothing } from "#/services/answerReaders";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { thankFor } from "#/settings/feedback/Thanks";
import { getStore } from "#/state/storeHandle";
import { useAppText } from "#/texts/appText";
import { alertGeneral } from "#/texts/generalAlert";

/** Fills in what the app knows about the user. An organization without a name leaves the field empty. */
function knownFields(): DemoRequest {
  const state = getStore().getState();
  const user = selectUserInfo(state);
  const organization = selectCurrentOrganization(state);
  // The user's own `organization` is used only when there is no current organization. Missing
  // values become empty strings, which is what the check for completeness compares with.
  return {
    email: user?.email ?? "",
    organizationName: (organization ? organization.name : user?.organization) ?? "",
    jobTitle: "",
    country: "",
  };
}

/** Requests a demonstration of live translation. */
export function LiveTranslateDemoRequest() {
  const navigation = useNavigation<AppNavigation>();
  // `knownFields` is passed uncalled, so it runs for the first render only, and later changes in
  // the store don't overwrite what the user has typed.
  const [fields, setFields] = useState(knownFields);
  // Says whether the email input may show its validation. It is cleared at each edit, so no error
  // appears while typing, and set when the input loses focus or a submit finds the address
  // invalid.
  const [hasLeftEmail, setHasLeftEmail] = useState(false);
  const { run, busy } = useOneAtATime();
  const organization = useRef<TextInput>(null);
  const jobTitle = useRef<TextInput>(null);
  const country = useRef<TextInput>(null);
  // Merges into the latest state, so two edits in quick succession don't lose each other.
  const change = (news: Partial<DemoRequest>) => setFields((now) => ({ ...now, ...news }));
  // Job title and country are optional.
  const isComplete = fields.email !== "" && fields.organizationName !== "";

  const submitRequest = () =>
    run(async () => {
      // The return key in the country field calls this function too, and the button's `disabled`
      // doesn't cover that way.
      if (!isComplete) return;
      if (!isValidEmail(fields.email)) {
        // Brings the error up even if the email input hasn't lost focus since the last edit.
        setHasLeftEmail(true);
        return;
      }
      const answer = await askBackend(ApiEndpoints.requestLiveTranslateDemo(), readNothing, {
        method: Methods.POST,
        data: fields,
      });
      if (!answer.ok) {
        await alertGeneral();
        return;
      }
      amplitudeLogger.logLiveTranslateDemoRequestSubmitted();
      thankFor("liveTranslateFomo_requestSubmittedText", () => {
        // The popup closes some time after the request, when the user may already be elsewhere, so
        // the screen is left only if it is still the focused one.
        if (navigation.isFocused())
          leaveScreen(navigation, { screen: Tabs.TabHome, params: { screen: Routes.Dashboard } });
      });
    });

  const field = { disabled: busy };
  const countryLabel = useAppText("growthHack_clinicInformationLocationCountry");
  // The return key leads through the inputs in order, from email to organization, job title and
  // country, where it submits. Each ref lets the input before it move the focus on.
  return (
    <Page isForm>
      <SubScreenHeaderText big>{useAppText("liveTranslateFomo_requestTitle")}</SubScreenHeaderText>
      <AppTextInput
        {...field}
        label={useAppText("workEmail")}
        value={fields.email}
        onChangeText={(email) => {
          setHasLeftEmail(false);
          change({ email });
        }}
        onBlur={() => setHasLeftEmail(true)}
        isValid={isValidEmail(fields.email)}
        showValidationIndicators={hasLeftEmail}
        validationErrorMessage={useAppText("register_invalidEmail")}
        autoCapitalize="none"
        autoComplete="email"
        keyboardType="email-address"
        returnKeyType="next"
        submitBehavior="submit"
        onSubmitEditing={() => organization.current?.focus()}
      />
      <AppTextInput
        {...field}
        textInputRef={organization}
        label={useAppText("organization")}
        placeholder={useAppText("organizationNamePlaceholder")}
        value={fields.organizationName}
        onChangeText={(organizationName) => change({ organizationName })}
        autoCapitalize="words"
        autoComplete="organization"
        returnKeyType="next"
        submitBehavior="submit"
        onSubmitEditing={() => jobTitle.current?.focus()}
      />
      <AppTextInput
        {...field}
        textInputRef={jobTitle}
        label={useAppText("jobTitle")}
        placeholder={useAppText("jobTitlePlaceholder")}
        value={fields.jobTitle}
        onChangeText={(title) => change({ jobTitle: title })}
        returnKeyType="next"
        submitBehavior="submit"
        onSubmitEditing={() => country.current?.focus()}
      />
      <AppTextInput
        {...field}
        textInputRef={country}
        label={countryLabel}
        value={fields.country}
        onChangeText={(name) => change({ country: name })}
        autoCapitalize="words"
        autoComplete="country"
        returnKeyType="done"
        onSubmitEditing={submitRequest}
      />
      <CallToActionButton
        text={useAppText("feedbackSubmit")}
        disabled={!isComplete}
        loading={busy}
        pressableStyle={styles.submit}
        onPress={submitRequest}
      />
    </Page>
  );
}

const styles = StyleSheet.create({ submit: { minWidth: 220, alignSelf: "flex-end" } });
