import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { AppImage } from "#/design/images/AppImage";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";

/** A content group's picture beside its name. Takes no space if it can't be loaded. */
export function GroupPicture({ address, size }: { address?: string; size: number }) {
  const [failed, setFailed] = useState<string>();
  if (!address || address === failed) return null;
  return (
    <View {...hiddenFromScreenreadersProps} style={[styles.frame, { width: size, height: size }]}>
      <AppImage name={address} size={size} onError={() => setFailed(address)} />
    </View>
  );
}

const styles = StyleSheet.create({ frame: { borderRadius: 10, overflow: "hidden" } });
