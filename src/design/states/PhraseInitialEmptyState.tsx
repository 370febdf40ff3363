import { Keyboard, Pressable, StyleSheet, type StyleProp, type ViewStyle } from "react-native";
import { SearchStartPicture } from "#/design/pictures/SearchStartPicture";
import { target } from "#/platform/target";
import { EmptyState, EmptyStateText } from "./EmptyState";

interface PhraseInitialEmptyStateProps {
  headerText?: string;
  text?: string;
  style?: StyleProp<ViewStyle>;
}

export function PhraseInitialEmptyState({ headerText, text, style }: PhraseInitialEmptyStateProps) {
  const content = (
    <EmptyState picture={<SearchStartPicture />} title={headerText} style={style}>
      <EmptyStateText>{text}</EmptyStateText>
    </EmptyState>
  );
  // Only iOS keeps its keyboard open after a tap beside the field.
  if (target !== "ios") return content;
  return (
    <Pressable accessible={false} style={styles.frame} onPress={() => Keyboard.dismiss()}>
      {content}
    </Pressable>
  );
}

const styles = StyleSheet.create({ frame: { flex: 1 } });
