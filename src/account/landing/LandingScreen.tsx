/*
 * Shows the pitch carousel and a card with the ways to sign in or up, stacked on normal windows
 * and side by side on low ones. What the card offers follows from the managed sign-on settings,
 * and it stays empty until these are known. While the screen has focus, the Android navigation bar
 * takes the card's color, so that the card seems to reach the bottom edge.
 */
import { useFocusEffect, useNavigation } from "@react-navigation/native";
import { useCallback } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { getOidcSettings } from "#/account/sso/organizationSso";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { TextButton } from "#/design/buttons/TextButton";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { atomShadows } from "#/design/tokens/atomShadows";
import { designSystemSizes } from "#/design/tokens/sizes";
import {
  resetAndroidNavigationBarColor,
  setAndroidNavigationBarColor,
} from "#/platform/navigationBar";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useAppText } from "#/texts/appText";
import { InstantSsoButton } from "./InstantSsoButton";
import { PitchCarousel } from "./PitchCarousel";
import { TermsText } from "./TermsText";
import { type ManagedSso, useManagedSso } from "./useManagedSso";
import { useNewManagedLogin } from "./useNewManagedLogin";

/** The first screen of signed-out users: what the app does, and the buttons to sign in and up. */
export function LandingScreen() {
  const { bottom } = useSafeAreaInsets();
  const { isLandscape, isLowScreen } = useMediaQueries();
  const managed = useManagedSso();
  // Returns nothing and works by its effects alone, so it has to be called for as long as this
  // screen is mounted.
  useNewManagedLogin();

  // The empty dependency list keeps the callback the same between renders. With a new function
  // each time, the focus effect would reset and set the color again on every render.
  useFocusEffect(
    useCallback(() => {
      setAndroidNavigationBarColor(atomColors.T10MintCream);
      // Returned as the cleanup: it runs when the screen loses focus or unmounts, so other screens
      // don't inherit the color.
      return resetAndroidNavigationBarColor;
    }, []),
  );

  // Later styles win, so the order in the card's array matters: on low windows "beside" replaces
  // the top padding of 40 with 20. The bottom padding adds the safe area: with an inset of 34 it
  // is 20 + 34 = 54 in landscape and 12 + 34 = 46 in portrait.
  return (
    // Low windows with big texts have no room for both halves.
    <ScrollView
      style={styles.page}
      contentContainerStyle={[styles.content, isLowScreen && styles.sideBySide]}
    >
      <View style={isLowScreen ? styles.half : styles.pitch}>
        <PitchCarousel />
      </View>
      <View
        style={[
          styles.card,
          isLowScreen && [styles.half, styles.beside],
          { paddingBottom: (isLandscape ? 20 : 12) + bottom },
        ]}
      >
        {managed && <WaysIn managed={managed} />}
      </View>
    </ScrollView>
  );
}

/**
 * Picks one of three offers, the strictest first. Registration and the terms appear only when
 * single sign-on isn't forced.
 */
function WaysIn({ managed: { isForced, domain, config } }: { managed: ManagedSso }) {
  const navigation = useNavigation<AppNavigation>();
  const registerText = useAppText("landingScreen_registerForFree");
  const loginText = useAppText("login");
  const settings = getOidcSettings(config);
  const openLogin = () => navigation.navigate(Routes.Login);

  // Needs the domain, the discovered config and the settings read from it. If one is lacking, the
  // next case still gives a forced user a way in.
  if (isForced && domain && config && settings)
    return <InstantSsoButton domain={domain} config={config} settings={settings} />;
  // Forced, but not ready for the direct button: the plain login is offered, without registration.
  if (isForced)
    return <CallToActionButton text={loginText} pressableStyle={styles.wide} onPress={openLogin} />;
  return (
    <>
      <CallToActionButton
        text={registerText}
        pressableStyle={styles.wide}
        onPress={() => navigation.navigate(Routes.Register)}
      />
      <TextButton text={loginText} onPress={openLogin} />
      <TermsText />
    </>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: atomColors.N10White },
  content: { flexGrow: 1 },
  pitch: { flexGrow: 1 },
  sideBySide: { flexDirection: "row" },
  half: { width: "50%" },
  card: {
    ...atomShadows.sixteen,
    alignItems: "center",
    gap: designSystemSizes.layout.spacing,
    minHeight: 100,
    paddingTop: 40,
    paddingHorizontal: designSystemSizes.layout.gutter,
    backgroundColor: atomColors.T10MintCream,
    borderTopLeftRadius: 24,
    borderTopRightRadius: 24,
  },
  beside: { justifyContent: "center", paddingTop: 20, borderTopRightRadius: 0 },
  wide: { width: "100%", maxWidth: 400, alignSelf: "center" },
});
