/*
 * Shows a prompt with a link that switches between the login and registration screens. A press
 * first passes a short time lock, then looks at the navigation stack: if the target lies directly
 * below, it goes back there, otherwise it opens the target with the address typed so far.
 * Switching to and fro therefore does not pile up screens.
 */
import { useNavigation } from "@react-navigation/native";
import { useEffect, useRef } from "react";
import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from "react-native";
import { isValidEmail, normalizeEmail } from "#/services/emailAddress";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { MIN_PRESSABLE_SIZE } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";

/**
 * Counted from mounting: a press after 150 ms is ignored, one after 400 ms is taken.
 */
const DOUBLE_PRESS_MS = 400;

interface RegisterOrLoginShortcutProps {
  descriptionText: string;
  linkText: string;
  targetRoute: typeof Routes.Login | typeof Routes.Register;
  /** Handed over to the other form. */
  email: string;
  containerStyle?: StyleProp<ViewStyle>;
}

/** Leads from signing in to signing up, and back. */
export function RegisterOrLoginShortcut(props: RegisterOrLoginShortcutProps) {
  const { descriptionText, linkText, targetRoute, containerStyle } = props;
  const navigation = useNavigation<AppNavigation>();

  // A ref, since the time is needed in the press handler alone and must not cause a render.
  const shownAt = useRef(0);
  useEffect(() => {
    // Runs once per mount, so returning to a screen that stayed mounted does not start the lock
    // again.
    shownAt.current = Date.now();
  }, []);

  const press = () => {
    // The landing screen's "Sign in" stands in the same place, and may have been pressed twice.
    if (Date.now() - shownAt.current < DOUBLE_PRESS_MS) return;
    const { routes, index } = navigation.getState();
    const email = normalizeEmail(props.email);
    // An unfinished or invalid address is not handed over, and the other form then opens without
    // parameters.
    const params = isValidEmail(email) ? { email } : undefined;
    // With Login at index 1 and Register at index 2, a press towards Login goes back to the form
    // as it was left. At index 0 the lookup gives undefined, so the target is opened with its
    // parameters.
    if (routes[index - 1]?.name === targetRoute && navigation.canGoBack()) navigation.goBack();
    else navigation.navigate(targetRoute, params);
  };

  return (
    <View style={[styles.column, containerStyle]}>
      <AppTextSecondary style={styles.description}>{descriptionText}</AppTextSecondary>
      <Pressable role="link" aria-label={linkText} onPress={press} style={styles.link}>
        <AppTextBoldSecondary style={styles.linkText}>{linkText}</AppTextBoldSecondary>
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  column: { alignItems: "center" },
  description: { textAlign: "center", color: theme.text.pale },
  link: {
    minHeight: MIN_PRESSABLE_SIZE,
    paddingHorizontal: 16,
    paddingTop: 4,
    justifyContent: "flex-start",
  },
  linkText: { textAlign: "center", color: atomColors.N90EerieBlack },
});
