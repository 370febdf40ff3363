/*
 * Menu item that leads to the settings for offline sounds and tells how many languages are kept.
 * The number comes from the store, so the item follows changes made on that screen.
 */
import { useNavigation } from "@react-navigation/native";
import Download from "lucide-react-native/icons/download";
import { selectOfflineLanguages } from "#/content/soundSections";
import { DetailedMenuItem } from "#/design/cards/DetailedMenuItem";
import { atomColors } from "#/design/tokens/atomColors";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useAppSelector } from "#/state/storeAccess";
import { fillPlaceholders, useAppText } from "#/texts/appText";

/** Opens the list of languages that are kept on the device. */
export function OfflineSoundsItem() {
  const navigation = useNavigation<AppNavigation>();
  const text = useAppText("aboutSoundSyncSettings");
  const count = useAppText("amount_languages");
  const amount = useAppSelector(selectOfflineLanguages).length;
  // With 3 languages the detail is the `amount_languages` text with 3 filled in for `amount`; with
  // none it is left out instead of showing a zero.
  return (
    <DetailedMenuItem
      text={text}
      buttonAccessibilityLabel={text}
      icon={<Download width={24} height={24} color={atomColors.T80LMRTealDark} />}
      detail={amount > 0 ? fillPlaceholders(count, { amount }) : undefined}
      onPressed={() => navigation.navigate(Routes.SoundSyncSettings)}
    />
  );
}
