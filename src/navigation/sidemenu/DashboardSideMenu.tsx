/*
 * Draws the panel of the side menu in one scroll view: close button, profile badge, two groups of
 * rows and the compliance badges. The rows come in as `items`, and their keys decide the group.
 * The panel keeps no state: its horizontal place follows the shared `progress`, which the parent
 * changes, and the close button and the profile badge report through callbacks. The compliance
 * badges open a web page themselves.
 */
import X from "lucide-react-native/icons/x";
import { ScrollView, StyleSheet, View } from "react-native";
import Animated, { useAnimatedStyle, type SharedValue } from "react-native-reanimated";
import { PressableIcon, PressAreaAlignment } from "#/design/buttons/PressableIcon";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { openInAppBrowser } from "#/platform/links";
import { GdprBadge, HipaaBadge } from "#/settings/ComplianceBadges";
import { ProfileBadge } from "#/settings/ProfileBadge";
import { useAppText } from "#/texts/appText";
import { alertGeneral } from "#/texts/generalAlert";
import { SideMenuRow } from "./SideMenuRow";
import type { SideMenuItem } from "./useSideMenuItems";

interface DashboardSideMenuProps {
  items: SideMenuItem[];
  onProfilePress: () => void;
  onClose: () => void;
  closeAccessibilityLabel: string;
  /**
   * Both the width of the panel and the distance it slides. The parent also places the tap area
   * beside the panel with this number.
   */
  panelWidth: number;
  /**
   * 0 is fully beyond the left edge, 1 is fully open. The panel only reads it.
   */
  progress: SharedValue<number>;
  safeAreaTopInset: number;
}

/**
 * An item whose key is in neither list isn't shown, and a misspelt key isn't reported. The order
 * of the keys has no effect: the rows keep the order of `items`.
 */
const sections = [
  ["sessionLog", "dictation", "interpreterServices"],
  ["manageUsers", "help", "settings", "adminPortal"],
];

/** The panel that slides in from the left. */
export function DashboardSideMenu(props: DashboardSideMenuProps) {
  const { items, onProfilePress, onClose, closeAccessibilityLabel, panelWidth, progress } = props;
  // With a width of 400 and a progress of 0.25 the shift is -400 * 0.75 = -300, so the right 100
  // of the panel can be seen.
  const slide = useAnimatedStyle(() => ({
    transform: [{ translateX: -panelWidth * (1 - progress.get()) }],
  }));
  const [first = [], second = []] = sections.map((keys) =>
    items.filter(({ key, hidden }) => !hidden && keys.includes(key)),
  );
  return (
    <Animated.View testID="side-menu" style={[styles.panel, { width: panelWidth }, slide]}>
      <ScrollView
        contentContainerStyle={[styles.content, { paddingTop: props.safeAreaTopInset + gutter }]}
      >
        <View style={styles.close}>
          <PressableIcon
            iconWidth={20}
            pressAreaAlignment={PressAreaAlignment.Left}
            accessibilityLabel={closeAccessibilityLabel}
            onPress={onClose}
          >
            {({ pressed }) => (
              <View style={{ opacity: pressed ? 0.8 : 1 }}>
                <X width={20} height={20} color={atomColors.N90EerieBlack} />
              </View>
            )}
          </PressableIcon>
        </View>
        <ProfileBadge onPressOverride={onProfilePress} />
        <View style={styles.sections}>
          <Divider />
          <Section items={first} />
          {first.length > 0 && <Divider />}
          <Section items={second} />
        </View>
        <Compliance />
      </ScrollView>
    </Animated.View>
  );
}

const Divider = () => <View style={styles.divider} />;

function Section({ items }: { items: SideMenuItem[] }) {
  // Without this, an empty group would still be a child of `sections`, whose `gap` would leave an
  // extra space of 20.
  if (items.length === 0) return null;
  return (
    <View style={styles.section}>
      {items.map((item) => (
        <SideMenuRow key={item.key} item={item} />
      ))}
    </View>
  );
}

function Compliance() {
  const trustCenter = useAppText("link_trustCenter");
  // A page that can't be opened ends in the general alert instead of an unhandled rejection.
  const openTrustCenter = () => void openInAppBrowser(trustCenter).catch(alertGeneral);
  return (
    <View style={styles.footer}>
      <View style={styles.slot}>
        <HipaaBadge onPress={openTrustCenter} />
      </View>
      <View style={styles.slot}>
        <GdprBadge onPress={openTrustCenter} />
      </View>
    </View>
  );
}

/**
 * Must stay above `styles`, which reads it at once. The components further up read it only when
 * they render, after the module has run.
 */
const { gutter } = designSystemSizes.layout;

/**
 * `flexGrow` in `content` and the automatic top margin in `footer` work together: they push the
 * badges to the bottom of a menu that is shorter than the screen.
 */
const styles = StyleSheet.create({
  panel: {
    position: "absolute",
    top: 0,
    bottom: 0,
    left: 0,
    backgroundColor: atomColors.N10White,
    borderRightWidth: 1,
    borderRightColor: atomColors.N30Platinum,
  },
  content: { flexGrow: 1 },
  close: { paddingHorizontal: gutter, alignItems: "flex-start" },
  sections: { marginTop: 12, gap: 20 },
  section: { gap: 4 },
  divider: { height: 1, marginHorizontal: gutter, backgroundColor: atomColors.N30Platinum },
  footer: {
    flexDirection: "row",
    // Puts the badges below each other if half of the menu is too narrow for their text.
    flexWrap: "wrap",
    gap: 8,
    marginTop: "auto",
    paddingTop: 20,
    paddingHorizontal: gutter,
    paddingBottom: 64,
  },
  slot: { flexGrow: 1, flexBasis: 136 },
});
