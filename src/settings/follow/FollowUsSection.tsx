/*
 * Shows a row of round buttons for the social networks that have an address in the app's
 * configuration. The list is built once, when the module loads, and the component only renders it.
 * With no address configured the whole section disappears, title included.
 */
import { StyleSheet, View } from "react-native";
import { RoundButton } from "#/design/buttons/RoundButton";
import { MenuSection } from "#/design/cards/MenuSection";
import {
  openLMRFacebook,
  openLMRInstagram,
  openLMRLinkedIn,
  openLMRTwitter,
} from "#/settings/help/contactLinks";
import { EnvironmentConfig } from "#/services/environment";
import { useAppText } from "#/texts/appText";
import { FacebookMark, InstagramMark, LinkedInMark, TwitterMark } from "./brandMarks";

const { INSTAGRAM_URL, TWITTER_URL, LINKEDIN_URL, FACEBOOK_URL } = EnvironmentConfig;
/**
 * `address` decides only whether a network is listed; the opening is left to `open`, which takes
 * its address from the configuration itself. An empty or undefined address drops the entry.
 */
const pages = [
  { name: "Instagram", address: INSTAGRAM_URL, icon: InstagramMark, open: openLMRInstagram },
  { name: "Twitter", address: TWITTER_URL, icon: TwitterMark, open: openLMRTwitter },
  { name: "LinkedIn", address: LINKEDIN_URL, icon: LinkedInMark, open: openLMRLinkedIn },
  { name: "Facebook", address: FACEBOOK_URL, icon: FacebookMark, open: openLMRFacebook },
].filter(({ address }) => address);

/** Links to the product's pages in social networks. */
export function FollowUsSection() {
  // Must stay above the early return, since hooks have to run in the same order on every render.
  const title = useAppText("followUs");
  if (pages.length === 0) return null;
  return (
    <MenuSection title={title}>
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
