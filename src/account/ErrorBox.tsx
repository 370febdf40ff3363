import { InfoBox } from "#/design/cards/InfoBox";
import { FormAnswer } from "#/design/page/FormScrollView";
import { foundAppTextMatch, useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";

/** Shows an error text, or nothing if it is missing. */
export function ErrorBox({ messageKey }: { messageKey?: AppTextKey }) {
  const text = useAppText(messageKey, { useDefaultLanguageFallback: false });
  const isFound = foundAppTextMatch(text);
  return (
    <FormAnswer>
      <InfoBox
        backgroundColor="R10"
        text={isFound ? text : undefined}
        accessibilityLabel={isFound ? text : undefined}
        hide={!isFound}
      />
    </FormAnswer>
  );
}
