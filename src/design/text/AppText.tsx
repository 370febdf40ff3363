import { type Ref, use } from "react";
import { Platform, type Text, type TextProps, type TextStyle } from "react-native";
import { selectAccessibilityBold } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { designSystemSizes } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { FittingText } from "./FittingText";
import { languageProps, languageStyle } from "./textLanguage";
import { TextSizeLimit } from "./TextSizeLimit";
import { useScaledFontSize } from "./useScaledFontSize";

export interface AppTextProps extends TextProps {
  fontSizeMultiplier?: number;
  /** Bounds the app's own text size and the system's alike. */
  maxFontSizeMultiplier?: number | null;
  /** Culture of a text that isn't in the app's language: "ar-SY". */
  language?: string;
  ref?: Ref<Text>;
}

const heavy: TextStyle = { fontWeight: atomTypography.weight.heavy800 };
const heading = { role: "heading" } as const;
/** The browser's outline of the page; phones know one kind of heading only. */
const firstLevel = { "aria-level": 1 } as object;
const sectionHeading = { role: "heading", "aria-level": 2 } as const;

/**
 * Browsers and Android begin a line at the side that its first letter asks for, and names in Arabic would
 * leave their column. iOS keeps the app's side by itself, and would take this from an inner text for all of it.
 */
const sameSide: TextStyle | undefined = Platform.OS === "ios" ? undefined : { textAlign: "left" };

function BaseText({
  color,
  fontSizeMultiplier,
  maxFontSizeMultiplier,
  language,
  style,
  ...props
}: AppTextProps & { color: string }) {
  const limit = use(TextSizeLimit);
  const largest = maxFontSizeMultiplier ?? limit;
  const { fontSize, lineHeight } = useScaledFontSize(fontSizeMultiplier, largest);
  const bold = useAppSelector(selectAccessibilityBold);
  return (
    <FittingText
      {...(props.role === "heading" && firstLevel)}
      {...(language && languageProps(language))}
      {...props}
      maxFontSizeMultiplier={largest || 2}
      style={[
        { fontFamily: atomTypography.fontFamily, color, fontSize, lineHeight },
        bold && heavy,
        language ? languageStyle(language) : sameSide,
        style,
      ]}
    />
  );
}

/** The default text: dark, for light surfaces. */
export function AppTextSecondary(props: AppTextProps) {
  return <BaseText color={theme.text.secondary} {...props} />;
}

/** White, for dark and teal surfaces. */
export function AppTextPrimary(props: AppTextProps) {
  return <BaseText color={theme.text.primary} {...props} />;
}

export function AppTextBoldSecondary({ style, ...props }: AppTextProps) {
  return <AppTextSecondary {...props} style={[style, heavy]} />;
}

export function AppTextBoldPrimary({ style, ...props }: AppTextProps) {
  return <AppTextPrimary {...props} style={[style, heavy]} />;
}

export function AppTextHeaderSecondary(props: AppTextProps) {
  return <AppTextBoldSecondary fontSizeMultiplier={1.2} {...props} />;
}

/** One line that shrinks until it fits. */
export function AppTextHeaderBold({ fontSizeMultiplier, ...props }: AppTextProps) {
  return (
    <AppTextBoldSecondary
      numberOfLines={1}
      adjustsFontSizeToFit
      {...props}
      fontSizeMultiplier={fontSizeMultiplier || 1.4}
    />
  );
}

/** The title over a group of rows. */
export function AppTextHeader({ style, ...props }: AppTextProps) {
  return <AppTextBoldSecondary {...sectionHeading} {...props} style={[sectionTitle, style]} />;
}

const sectionTitle: TextStyle = {
  color: theme.text.pale,
  textTransform: "uppercase",
  marginHorizontal: designSystemSizes.layout.gutter,
  marginVertical: 8,
};

export function TabScreenHeaderText({ style, ...props }: AppTextProps) {
  return (
    <AppTextBoldSecondary
      {...heading}
      fontSizeMultiplier={2}
      maxFontSizeMultiplier={2.5}
      adjustsFontSizeToFit
      {...props}
      style={[{ color: atomColors.N100Black, marginVertical: 8 }, style]}
    />
  );
}

export function SubScreenHeaderText({ big, style, ...props }: AppTextProps & { big?: boolean }) {
  return (
    <AppTextBoldSecondary
      {...heading}
      fontSizeMultiplier={big ? 1.5 : 1.1}
      numberOfLines={big ? undefined : 1}
      adjustsFontSizeToFit={big}
      {...props}
      style={[{ color: atomColors.N100Black, textAlign: big ? "left" : "center" }, style]}
    />
  );
}
