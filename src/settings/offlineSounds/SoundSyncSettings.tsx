import { useMemo } from "react";
import { StyleSheet, View } from "react-native";
import {
  selectOnlyDownloadPlaylistSounds,
  startSyncingOfflineLanguages,
  updateOfflinePlaylistOnly,
} from "#/content/soundSections";
import { Page } from "#/design/page/Page";
import { AppTextSecondary } from "#/design/text/AppText";
import { designSystemSizes } from "#/design/tokens/sizes";
import { selectUserLocale } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { foundAppTextMatch, useAppText } from "#/texts/appText";
import { selectLanguages } from "#/texts/languagesSection";
import { TogglyMenuItem } from "#/design/cards/TogglyMenuItem";
import { SoundSettingRow } from "./SoundSettingRow";

/** Chooses the languages whose recordings are kept on the device. */
export function SoundSyncSettings() {
  const title = useAppText("aboutSoundSyncSettings");
  const userLocale = useAppSelector(selectUserLocale) ?? "";
  const known = useAppSelector((state) => selectLanguages(state)[userLocale]);
  const languages = useMemo(
    () =>
      known
        ?.filter(({ capabilities }) => capabilities.verifiedPhrases)
        .sort((one, other) => one.name.localeCompare(other.name, userLocale)),
    [known, userLocale],
  );
  if (!languages) return null;
  return (
    <Page edgeToEdge title={title}>
      <PlaylistsOnlySwitch />
      <View>
        {languages.map((language, index) => (
          <SoundSettingRow key={language.id} language={language} isFirst={index === 0} />
        ))}
      </View>
    </Page>
  );
}

const inUsersLanguage = { useDefaultLanguageFallback: false };

function PlaylistsOnlySwitch() {
  const dispatch = useAppDispatch();
  const isOn = useAppSelector(selectOnlyDownloadPlaylistSounds);
  const text = useAppText("sound_downloadOnlyPlaylists", inUsersLanguage);
  const info = useAppText("offline_downloadOnlyPlaylistsInfoText", inUsersLanguage);
  if (!foundAppTextMatch(text)) return null;

  const change = (onlyDownloadPlaylistSounds: boolean) => {
    dispatch(updateOfflinePlaylistOnly({ onlyDownloadPlaylistSounds }));
    dispatch(startSyncingOfflineLanguages());
  };
  return (
    <View style={styles.choice}>
      <TogglyMenuItem text={text} toggled={isOn} onToggle={change} />
      {foundAppTextMatch(info) && (
        <AppTextSecondary fontSizeMultiplier={0.9} style={styles.info}>
          {info}
        </AppTextSecondary>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  choice: { marginBottom: 20 },
  info: { paddingHorizontal: designSystemSizes.layout.gutter, fontStyle: "italic" },
});
