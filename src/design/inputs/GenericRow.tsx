/*
 * Draws one record of a list as a pressable menu row, with a check mark when it is selected. It
 * knows nothing of the record's shape: the owner passes functions that give the name and say
 * whether it is disabled, and gets the record itself back on a press.
 */
import Check from "lucide-react-native/icons/check";
import { Pressable, StyleSheet, View } from "react-native";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";

interface GenericRowProps<Item> {
  item: Item;
  onPress: (item: Item) => void;
  isSelected: boolean;
  getItemName: (item: Item) => string;
  isDisabled: (item: Item) => boolean;
}

export function GenericRow<Item>({
  item,
  onPress,
  isSelected,
  getItemName,
  isDisabled,
}: GenericRowProps<Item>) {
  const disabled = isDisabled(item);
  const name = getItemName(item);
  // Disabled outranks selected for the text: a row that is both has a pale name, while the
  // background and the check mark still show the selection.
  const color = disabled ? theme.text.pale : isSelected ? theme.primary : theme.text.secondary;
  return (
    <Pressable
      role="menuitem"
      aria-label={name}
      aria-selected={isSelected}
      {...(isSelected ? { "aria-current": true } : null)}
      aria-disabled={disabled || undefined}
      disabled={disabled}
      onPress={() => onPress(item)}
      style={{ backgroundColor: isSelected ? atomColors.T10MintCream : atomColors.N10White }}
    >
      {({ pressed }) => (
        <View style={[styles.content, pressed && styles.pressed]}>
          <AppTextBoldSecondary fontSizeMultiplier={17 / 15} style={{ color }}>
            {name}
          </AppTextBoldSecondary>
          {isSelected ? (
            <View style={styles.check}>
              <Check width={18} height={18} strokeWidth={3} color={theme.primary} />
            </View>
          ) : null}
        </View>
      )}
    </Pressable>
  );
}

const { insetGutter } = designSystemSizes.layout;

/**
 * The 24 added on the right leave room for the check mark. It is 18 wide and positioned
 * absolutely, so a long name would otherwise run under it.
 */
const styles = StyleSheet.create({
  content: {
    flexDirection: "row",
    flexWrap: "wrap",
    alignItems: "center",
    minHeight: 48,
    paddingVertical: 10,
    paddingLeft: insetGutter,
    paddingRight: insetGutter + 24,
  },
  pressed: { backgroundColor: theme.transparentColors.blackTransparent },
  check: { position: "absolute", right: insetGutter, top: 0, bottom: 0, justifyContent: "center" },
});
