import { StyleSheet, View } from "react-native";
import { RoundButton } from "#/design/buttons/RoundButton";
import { MenuSection } from "#/design/cards/MenuSection";
import {
  openLMRFacebook,
  openLMRInstagram,
  openLMRLinkedIn,
  openLMRTwitter,
} from "#/settings/help/contactLinks";
import { useAppText } from "#/texts/appText";
import { FacebookMark, InstagramMark, LinkedInMark, TwitterMark } from "./brandMarks";

const pages = [
  { name: "Instagram", icon: InstagramMark, open: openLMRInstagram },
  { name: "Twitter", icon: TwitterMark, open: openLMRTwitter },
  { name: "LinkedIn", icon: LinkedInMark, open: openLMRLinkedIn },
  { name: "Facebook", icon: FacebookMark, open: openLMRFacebook },
];

/** The makers' pages elsewhere. */
export function FollowUsSection() {
  return (
    <MenuSection title={useAppText("followUs")}>
      <View style={styles.row}>
        {pages.map(({ name, icon, open }) => (
          <RoundButton
            key={name}
            accessibilityLabel={name}
            buttonVariation="secondary"
            icon={icon}
            onPress={open}
          />
        ))}
      </View>
    </MenuSection>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: "row", justifyContent: "center", flexWrap: "wrap", gap: 24, marginTop: 20 },
});
