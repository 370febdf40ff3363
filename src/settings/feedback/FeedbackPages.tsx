/*
 * Pages of a feedback form that keep no state of their own. Each receives the current values in
 * `fields`, hands an edit up through `change`, and shows it once the parent passes the new values
 * back down. The shared row of buttons at the foot reads the same props to decide between moving
 * on and submitting. The message is the one value it insists on; the other fields may stay empty.
 */
import { StyleSheet, View } from "react-native";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { TextButton } from "#/design/buttons/TextButton";
import { AppTextInput, type AppTextInputProps } from "#/design/inputs/AppTextInput";
import { AppTextSecondary, SubScreenHeaderText } from "#/design/text/AppText";
import { useAppText } from "#/texts/appText";
import { issueTypeMessageKeys, type OfferedFeedbackType } from "./feedbackTypes";
import type { FeedbackFields } from "./sendFeedback";

/**
 * Passed to the message input as its `maxLength`; the other inputs on these pages set no limit.
 */
const LONGEST_MESSAGE = 280;

interface FeedbackPageProps {
  /**
   * Picks the heading of the message page; the other pages don't read it.
   */
  type: OfferedFeedbackType;
  fields: FeedbackFields;
  /**
   * Receives just the edited field, such as `{ city: "Oslo" }`, so the owner of the values has to
   * merge it into them. Replacing them would lose what the other inputs hold.
   */
  change: (news: Partial<FeedbackFields>) => void;
  busy: boolean;
  /** Missing on the last page, which submits the form. */
  onNext?: () => void;
  /**
   * The result is ignored here, so an async function fits too.
   */
  onSubmit: () => unknown;
}

/** The message, and the address for a reply. */
export function MessagePage({ type, ...props }: FeedbackPageProps) {
  const { fields, change, busy } = props;
  return (
    <>
      <SubScreenHeaderText big>{useAppText(issueTypeMessageKeys[type])}</SubScreenHeaderText>
      <AppTextInput
        multiline
        autoCorrect
        maxLength={LONGEST_MESSAGE}
        disabled={busy}
        placeholder={useAppText("feedbackInputPlaceholder")}
        value={fields.message}
        onChangeText={(message) => change({ message })}
      />
      <AppTextSecondary>{useAppText("feedbackEmailDisclaimer")}</AppTextSecondary>
      <AppTextInput
        label={useAppText("feedbackEmailPlaceholder")}
        autoCapitalize="none"
        autoComplete="email"
        keyboardType="email-address"
        disabled={busy}
        value={fields.email}
        onChangeText={(email) => change({ email })}
      />
      <Buttons {...props} />
    </>
  );
}

export function ClinicPage(props: FeedbackPageProps) {
  const { fields, change } = props;
  return (
    <>
      <SubScreenHeaderText big>
        {useAppText("growthHack_clinicInformationInformationTitle")}
      </SubScreenHeaderText>
      <AppTextSecondary>
        {useAppText("growthHack_clinicInformationInformationDescription")}
      </AppTextSecondary>
      <DetailField
        label={useAppText("growthHack_clinicInformationNameLabel")}
        placeholder={useAppText("growthHack_clinicInformationNamePlaceholder")}
        value={fields.clinicName}
        onChangeText={(clinicName) => change({ clinicName })}
      />
      <DetailField
        label={useAppText("growthHack_clinicInformationTypeLabel")}
        placeholder={useAppText("growthHack_clinicInformationTypePlaceholder")}
        value={fields.clinicType}
        onChangeText={(clinicType) => change({ clinicType })}
      />
      <Buttons {...props} mayBeSkipped />
    </>
  );
}

export function LocationPage(props: FeedbackPageProps) {
  const { fields, change, busy } = props;
  return (
    <>
      <SubScreenHeaderText big>
        {useAppText("growthHack_clinicInformationTitle")}
      </SubScreenHeaderText>
      <DetailField
        label={useAppText("growthHack_clinicInformationLocationCountry")}
        autoComplete="country"
        disabled={busy}
        value={fields.country}
        onChangeText={(country) => change({ country })}
      />
      <DetailField
        label={useAppText("growthHack_clinicInformationLocationCity")}
        disabled={busy}
        value={fields.city}
        onChangeText={(city) => change({ city })}
      />
      <Buttons {...props} />
    </>
  );
}

/**
 * The default comes before the spread, so a caller may override the capitalization.
 */
const DetailField = (props: AppTextInputProps) => (
  <AppTextInput autoCapitalize="words" {...props} />
);

type ButtonsProps = Pick<FeedbackPageProps, "fields" | "busy" | "onNext" | "onSubmit"> & {
  mayBeSkipped?: boolean;
};

/**
 * `onNext` alone decides the role of the main button. With it the button has the "next" text and
 * moves on; without it the button has the "submit" text and calls `onSubmit`. The skip button also
 * calls `onNext`, so it leads to the same place and leaves entered details as they are.
 */
function Buttons({ fields, busy, onNext, onSubmit, mayBeSkipped = false }: ButtonsProps) {
  // Blocks the main button on whichever page shows it, but not the skip button.
  const isEmpty = fields.message === "";
  // All three texts are looked up on every render, though at least one goes unused, since hooks
  // can't be called conditionally.
  const next = useAppText("accessibility_next");
  const submit = useAppText("feedbackSubmit");
  const skip = useAppText("onboarding_skip");
  return (
    <View style={styles.buttons}>
      {mayBeSkipped && <TextButton text={skip} onPress={onNext} />}
      <CallToActionButton
        text={onNext ? next : submit}
        disabled={isEmpty}
        loading={busy}
        pressableStyle={styles.main}
        onPress={onNext ?? onSubmit}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  buttons: {
    flexDirection: "row",
    flexWrap: "wrap",
    justifyContent: "flex-end",
    alignItems: "center",
    gap: 16,
    marginTop: 8,
  },
  main: { minWidth: 220 },
});
