/*
 * Draws a bordered card with an icon, a title, a description and a footer. One function builds the
 * inside for both variants: the plain card calls it with `false`, the pressable one with the
 * current press state. The highlight colour lies on the inner row, while the outer card keeps its
 * own background and border.
 */
import type { ReactNode } from "react";
import { Pressable, StyleSheet, View } from "react-native";
import { AppTextHeaderBold, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";

interface MediumCardProps {
  title?: string;
  icon?: ReactNode;
  description?: string;
  highlight?: boolean;
  footer?: ReactNode;
  onPress?: () => void;
}

export function MediumCard({
  title,
  icon,
  description,
  highlight,
  footer,
  onPress,
}: MediumCardProps) {
  // A function rather than an element, because the highlight has a darker shade that depends on
  // `pressed`. Without `highlight` the argument changes nothing here, and a press shows only in
  // the card's border.
  const content = (pressed: boolean) => (
    <View
      style={[
        styles.row,
        highlight && styles.highlighted,
        highlight && {
          backgroundColor: pressed ? atomColors.B20UranianBlue : atomColors.B10FrostBlue,
        },
      ]}
    >
      {icon}
      <View style={[styles.texts, icon ? styles.besideIcon : null]}>
        <AppTextHeaderBold fontSizeMultiplier={1.1} numberOfLines={2}>
          {title}
        </AppTextHeaderBold>
        {description ? (
          <AppTextSecondary fontSizeMultiplier={0.9} style={styles.description}>
            {description}
          </AppTextSecondary>
        ) : null}
        {footer ? <View style={styles.footer}>{footer}</View> : null}
      </View>
    </View>
  );

  if (!onPress) return <View style={styles.card}>{content(false)}</View>;
  return (
    <Pressable
      role="button"
      onPress={onPress}
      style={({ pressed }) => [styles.card, pressed && { borderColor: atomColors.N40LightGray }]}
    >
      {({ pressed }) => content(pressed)}
    </Pressable>
  );
}

/**
 * A highlighted row has a margin of 6 and a padding of 12, together the 18 of a plain row, so
 * highlighting doesn't change the card's height. The margin matches the card's horizontal padding
 * of 6.
 */
const styles = StyleSheet.create({
  card: {
    borderWidth: 2,
    borderColor: atomColors.N30Platinum,
    borderRadius: 8,
    backgroundColor: atomColors.N20Cultured,
    paddingHorizontal: 6,
    marginBottom: 28,
  },
  row: {
    flexDirection: "row",
    alignItems: "center",
    paddingVertical: 18,
    paddingHorizontal: 10,
    borderRadius: 8,
  },
  // An even rim of the card shows around the colour.
  highlighted: { marginVertical: 6, paddingVertical: 12 },
  texts: { flex: 1 },
  besideIcon: { marginLeft: 24 },
  description: { color: atomColors.N70DavysGray, marginTop: 8 },
  footer: { marginTop: 12 },
});
