import { StackActions, useNavigation } from "@react-navigation/native";
import Copy from "lucide-react-native/icons/copy";
import { StyleSheet, View } from "react-native";
import { LanguageButton } from "#/design/buttons/LanguageButton";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { AppTextPrimary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { useColorTheme } from "#/design/themes/useColorTheme";
import { atomColors } from "#/design/tokens/atomColors";
import { getHeaderIconSize } from "#/design/tokens/sizes";
import { selectPatientLanguageName } from "#/languages/chosenLanguageNames";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import type { ContentGroup, Playlist } from "#/services/records";
import { selectTargetGender } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { usePhraseCountText } from "#/texts/usePhraseCountText";
import { PressableAnimatedIcon } from "./PressableAnimatedIcon";
import { FilledStar, OutlineStar, starAnimation } from "./star";
import type { ListActions } from "./useListActions";

interface ListActionBarProps {
  activePlaylist?: Playlist;
  activeContentGroup?: ContentGroup;
  isTutorial?: boolean;
  phraseCount: number;
  /** Shows only the number of phrases. */
  isAddPhrasesToPlaylistMode?: boolean;
  showPhraseCount?: boolean;
  actions: ListActions;
}

/** The line under a list's title: the number of phrases, the actions and the patient's language. */
export function ListActionBar(props: ListActionBarProps) {
  const { activePlaylist, activeContentGroup, isAddPhrasesToPlaylistMode = false } = props;
  const { phraseCount, showPhraseCount = true, isTutorial = false, actions } = props;
  const { isTablet } = useMediaQueries();
  const countText = usePhraseCountText(phraseCount);
  const size = getHeaderIconSize(isTablet, 20);
  const hasActions = !isAddPhrasesToPlaylistMode && (activePlaylist || activeContentGroup);
  return (
    <>
      {showPhraseCount ? <AppTextPrimary>{countText}</AppTextPrimary> : null}
      {hasActions ? (
        <View style={styles.bar}>
          {actions.showStarredIcon ? (
            <PressableAnimatedIcon
              iconWidth={size}
              animationScale={size / 20}
              pressAreaAlignment={PressAreaAlignment.Left}
              source={starAnimation}
              isActive={actions.listIsStarred}
              InactiveFallbackIllustration={OutlineStar}
              ActiveFallbackIllustration={FilledStar}
              accessibilityLabel={
                actions.listIsStarred ? actions.unstarPlaylistLabel : actions.starPlaylistLabel
              }
              busy={actions.starUpdateInFlight}
              onPress={actions.updateStarredPlaylists}
            />
          ) : null}
          {isTutorial ? null : (
            <PressableIcon
              iconWidth={size}
              pressAreaAlignment={
                actions.showStarredIcon ? PressAreaAlignment.Center : PressAreaAlignment.Left
              }
              accessibilityLabel={actions.copyPlaylistLabel}
              onPress={actions.openCopyBottomSheet}
            >
              {({ pressed }) => (
                <Copy
                  width={size}
                  height={size}
                  color={pressed ? atomColors.N40LightGray : atomColors.N10White}
                />
              )}
            </PressableIcon>
          )}
          <View style={styles.language}>
            <PatientLanguage isTutorial={isTutorial} />
          </View>
        </View>
      ) : null}
    </>
  );
}

function PatientLanguage({ isTutorial }: { isTutorial: boolean }) {
  const navigation = useNavigation<AppNavigation>();
  const open = isTutorial ? StackActions.push : undefined;
  return (
    <LanguageButton
      languageName={useAppSelector(selectPatientLanguageName)}
      targetGender={useAppSelector(selectTargetGender)}
      accessibilityLabel={useAppText("header_languageSelector")}
      header={useColorTheme().header}
      onPress={() => {
        if (open) navigation.dispatch(open(Routes.TargetLanguageSelector));
        else navigation.navigate(Routes.TargetLanguageSelector);
      }}
    />
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: "row", alignItems: "center", flexGrow: 1 },
  language: { flex: 1, flexDirection: "row", justifyContent: "flex-end", marginLeft: 12 },
});
