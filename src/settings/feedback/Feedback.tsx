import { useNavigation, useRoute, type RouteProp } from "@react-navigation/native";
import { useEffect, useState } from "react";
import type { AppNavigation, RouteParams } from "#/routes/params";
import { returnTo } from "#/routes/openInTab";
import { leaveScreen } from "#/routes/leaveScreen";
import { Routes } from "#/routes/routes";
import { useOneAtATime } from "#/design/buttons/useOneAtATime";
import { useBackPress } from "#/design/overlays/useBackPress";
import { Page } from "#/design/page/Page";
import { foundAppTextMatch, useAppText } from "#/texts/appText";
import { alertGeneral } from "#/texts/generalAlert";
import { ClinicPage, LocationPage, MessagePage } from "./FeedbackPages";
import { PageIndicator } from "./PageIndicator";
import { emptyFeedback, sendFeedback } from "./sendFeedback";
import { thankFor } from "./Thanks";
import { asksForClinic, isOfferedFeedbackType, type OfferedFeedbackType } from "./feedbackTypes";

/** Sends a message to the support team. An address without a type of feedback opens the choice of types. */
export function Feedback() {
  const navigation = useNavigation<AppNavigation>();
  const { params } = useRoute<RouteProp<RouteParams, "Feedback">>();
  const type = params?.selectedType;
  const isKnown = isOfferedFeedbackType(type);

  useEffect(() => {
    if (!isKnown) returnTo(navigation, Routes.FeedbackTypeSelector);
  }, [isKnown, navigation]);
  return isKnown ? <FeedbackForm type={type} sourceScene={params?.sourceScene} /> : null;
}

interface FeedbackFormProps {
  type: OfferedFeedbackType;
  sourceScene?: string;
}

function FeedbackForm({ type, sourceScene = Routes.Settings }: FeedbackFormProps) {
  const navigation = useNavigation<AppNavigation>();
  const [page, setPage] = useState(0);
  const [fields, setFields] = useState(emptyFeedback);
  const { run, busy } = useOneAtATime();
  const country = useAppText("growthHack_clinicInformationLocationCountry", {
    useDefaultLanguageFallback: false,
  });
  const hasClinicPages = asksForClinic(type) && foundAppTextMatch(country);

  const isPastFirst = page > 0;
  const goBack = () => setPage((now) => Math.max(0, now - 1));
  useEffect(
    () => navigation.setOptions({ onBack: isPastFirst ? goBack : undefined }),
    [navigation, isPastFirst],
  );
  useBackPress(() => {
    if (!navigation.isFocused()) return false;
    goBack();
    return true;
  }, isPastFirst);

  const submitFeedback = () =>
    run(async () => {
      if (fields.message === "") return;
      if (await sendFeedback(type, fields)) thankFor("feedbackThanks", leave);
      else await alertGeneral();
    });

  /** Returns to the screen before. For a signed-out user there may be none. */
  const leave = () => {
    // A sign-out may have left this screen meanwhile.
    if (!navigation.isFocused()) return;
    for (let stack: AppNavigation | undefined = navigation; stack; stack = stack.getParent())
      if (stack.getState().routeNames.some((name) => name === sourceScene))
        return returnTo(stack, sourceScene as "Settings");
    leaveScreen(navigation);
  };

  const given = {
    type,
    fields,
    busy,
    change: (news: Partial<typeof fields>) => setFields((now) => ({ ...now, ...news })),
    onNext: hasClinicPages && page < 2 ? () => setPage(page + 1) : undefined,
    onSubmit: submitFeedback,
  };
  const Current = [MessagePage, ClinicPage, LocationPage][page]!;
  return (
    <Page isForm>
      {hasClinicPages && <PageIndicator currentPage={page} count={3} />}
      <Current {...given} />
    </Page>
  );
}
