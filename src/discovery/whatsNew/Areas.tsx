import { useNavigation } from "@react-navigation/native";
import { StyleSheet, View } from "react-native";
import { openContentGroup } from "#/content/groups/openContentGroup";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { designSystemSizes } from "#/design/tokens/sizes";
import { AreaButton } from "#/library/items/AreaOrPlaylistButton";
import { selectClinicPlaylists, selectDevicePlaylists } from "#/library/playlistsSection";
import type { AppNavigation } from "#/routes/params";
import { selectUserLocale } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useAppText } from "#/texts/appText";
import { selectFilteredContentGroups } from "#/texts/contentGroupsSection";

interface AreasProps {
  /** The width of one button. */
  buttonSize: number;
  /** Shows only areas whose name contains it. */
  query?: string;
}

const heading = { role: "heading", "aria-level": 2 } as const;

/** All areas as a grid. */
export function Areas({ buttonSize, query = "" }: AreasProps) {
  const navigation = useNavigation<AppNavigation>();
  const title = useAppText("browse_areas");
  const userLocale = useAppSelector(selectUserLocale);
  const groups = useAppSelector(selectFilteredContentGroups);
  const hasPlaylists = useAppSelector(
    (state) => selectDevicePlaylists(state).length + selectClinicPlaylists(state).length > 0,
  );
  if (!userLocale) return null;
  const wanted = query.toLowerCase();
  const areas = groups.filter(
    ({ type, displayName }) => type === "Area" && displayName.toLowerCase().includes(wanted),
  );
  return (
    <View style={{ paddingTop: hasPlaylists ? 24 : 16 }}>
      <View style={styles.heading}>
        {areas.length > 0 ? (
          <AppTextBoldSecondary {...heading} fontSizeMultiplier={1.2}>
            {title}
          </AppTextBoldSecondary>
        ) : null}
      </View>
      <View style={styles.grid}>
        {areas.map((area) => (
          <AreaButton
            key={`area_button_${area.id}`}
            imageUrl={area.image}
            text={area.displayName}
            style={[styles.button, { width: buttonSize }]}
            onPress={() => openContentGroup(navigation, area)}
          />
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  heading: { paddingHorizontal: designSystemSizes.layout.gutter, paddingBottom: 16 },
  grid: { flexDirection: "row", flexWrap: "wrap" },
  button: { marginBottom: 16 },
});
