import { MenuSection } from "#/design/cards/MenuSection";
import { UserProperties } from "#/services/telemetry/userProperties";
import { selectAutoplayPhrases, setAutoplayPhrases } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { TogglyMenuItem } from "#/design/cards/TogglyMenuItem";
import { AutoplaySubheading } from "./AutoplaySubheading";
import { LiveTranslateAutoplaySettingsItems } from "./LiveTranslateAutoplaySettingsItems";
import { PlaybackSpeedItem } from "./PlaybackSpeedItem";

/** Automatic playback and its speed. */
export function AudioSettings() {
  const dispatch = useAppDispatch();
  const toggleAutoplayAudio = (isOn: boolean) => {
    dispatch(setAutoplayPhrases(isOn));
    UserProperties.autoplayPhrasesEnabled(isOn);
  };
  return (
    <MenuSection title={useAppText("audio")}>
      <AutoplaySubheading />
      <TogglyMenuItem
        variant="card"
        text={useAppText("activeLibrary")}
        toggled={useAppSelector(selectAutoplayPhrases)}
        onToggle={toggleAutoplayAudio}
      />
      <LiveTranslateAutoplaySettingsItems showSubheading={false} />
      <PlaybackSpeedItem />
    </MenuSection>
  );
}
