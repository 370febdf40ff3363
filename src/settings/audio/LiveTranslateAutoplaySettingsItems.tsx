import { selectIsAllowedToUseLiveTranslate } from "#/live_translate/liveTranslateSection";
import { useLiveTranslateAutoplayPreference } from "#/hands_free/controls/autoplayPreferences";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { TogglyMenuItem } from "#/design/cards/TogglyMenuItem";
import { AutoplaySubheading } from "./AutoplaySubheading";

/** Whether translations are played automatically. */
export function LiveTranslateAutoplaySettingsItems({ showSubheading = true }) {
  const isAllowed = useAppSelector(selectIsAllowedToUseLiveTranslate);
  const preference = useLiveTranslateAutoplayPreference();
  return (
    <>
      {showSubheading && <AutoplaySubheading />}
      <TogglyMenuItem
        variant="card"
        text={useAppText("liveTranslate")}
        toggled={preference.autoplayLiveTranslate}
        disabled={!isAllowed || preference.isLiveTranslateAutoplayUpdatePending}
        onToggle={(isOn) => void preference.toggleLiveTranslateAutoplay(isOn)}
      />
    </>
  );
}
