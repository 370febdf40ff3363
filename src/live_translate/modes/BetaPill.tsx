import { StyleSheet, View } from "react-native";
import { atomColors } from "#/design/tokens/atomColors";
import { ModeText } from "./ModeText";

/** Marks a feature that is still in beta. */
export function BetaPill() {
  return (
    <View style={styles.pill}>
      <ModeText size={13 / 15} style={styles.text}>
        BETA
      </ModeText>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    borderRadius: 60,
    paddingVertical: 2,
    paddingHorizontal: 8,
    backgroundColor: atomColors.B20UranianBlue,
  },
  text: { color: atomColors.B100PrussianBlue },
});
