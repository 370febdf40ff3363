import { type ReactNode, useEffect, useSyncExternalStore } from "react";
import {
  Alert,
  Keyboard,
  Modal,
  Platform,
  Pressable,
  ScrollView,
  StyleSheet,
  Text,
  View,
} from "react-native";
import { appState } from "#/platform/appState";
import { dialogQueue, type ShownDialog } from "./dialogQueue";
import type { DialogHostProps } from "./types";

/**
 * Android's own dialog has room for three buttons and drops the rest, and no system's knows the text size
 * that was chosen in the app.
 */
function fitsSystemDialog({ buttons }: ShownDialog, textScale: number): boolean {
  return textScale === 1 && (Platform.OS === "ios" || buttons.length <= 3);
}

/** Puts up the system's dialogs one by one, and draws those that the system can't. */
export function DialogHost({ textScale = 1 }: DialogHostProps) {
  const shown = useSyncExternalStore(dialogQueue.subscribe, dialogQueue.current);

  useEffect(() => {
    if (!shown || !fitsSystemDialog(shown, textScale)) return undefined;
    const { id, title, message, buttons, cancelable = false } = shown;
    let times = 0;
    const show = () => {
      times += 1;
      const time = times;
      Alert.alert(
        title,
        message,
        buttons.map((button) => ({ ...button, onPress: () => dialogQueue.close(id, button) })),
        // Nobody has answered one that was only shown anew.
        { cancelable, onDismiss: () => time === times && dialogQueue.close(id) },
      );
    };
    show();
    if (Platform.OS !== "android") return undefined;
    // Android drops a dialog without a word while something covers the app, and all others would wait for it.
    return appState.subscribe((state) => {
      if (state === "active") show();
    });
  }, [shown, textScale]);

  const isDrawn = shown !== null && !fitsSystemDialog(shown, textScale);
  useEffect(() => {
    if (isDrawn) Keyboard.dismiss();
  }, [isDrawn]);

  if (!isDrawn) return null;
  const sized = (size: number) => ({
    fontSize: size * textScale,
    lineHeight: size * textScale * 1.4,
  });
  const dismiss = () => {
    if (shown.cancelable) dialogQueue.close(shown.id);
  };
  return (
    <Layer onBack={dismiss}>
      <Pressable style={styles.backdrop} onPress={dismiss} accessible={false}>
        <View style={styles.card} onStartShouldSetResponder={() => true} accessibilityViewIsModal>
          <Text style={[styles.title, sized(20)]} accessibilityRole="header">
            {shown.title}
          </Text>
          <ScrollView style={styles.body}>
            {shown.message ? (
              <Text style={[styles.message, sized(16)]}>{shown.message}</Text>
            ) : null}
          </ScrollView>
          {shown.buttons.map((button, index) => (
            <Pressable
              key={index}
              accessibilityRole="button"
              style={styles.button}
              onPress={() => dialogQueue.close(shown.id, button)}
            >
              <Text
                style={[
                  styles.buttonText,
                  sized(16),
                  button.style === "destructive" && styles.destructive,
                ]}
              >
                {button.text}
              </Text>
            </Pressable>
          ))}
        </View>
      </Pressable>
    </Layer>
  );
}

/** iPhones open no second window while another one closes, and don't say so: there it is drawn over the app itself. */
function Layer({ onBack, children }: { onBack: () => void; children: ReactNode }) {
  if (Platform.OS === "ios")
    return (
      <View style={StyleSheet.absoluteFill} accessibilityViewIsModal>
        {children}
      </View>
    );
  return (
    <Modal transparent animationType="fade" onRequestClose={onBack}>
      {children}
    </Modal>
  );
}

const styles = StyleSheet.create({
  backdrop: {
    flex: 1,
    alignItems: "center",
    justifyContent: "center",
    padding: 24,
    backgroundColor: "#00000080",
  },
  card: {
    width: "100%",
    maxWidth: 400,
    maxHeight: "90%",
    padding: 24,
    borderRadius: 16,
    backgroundColor: "#ffffff",
  },
  title: { marginBottom: 8, fontWeight: "600", color: "#1c1c1c" },
  body: { flexGrow: 0, marginBottom: 8 },
  message: { color: "#3d3d3d" },
  button: { minHeight: 48, justifyContent: "center", alignItems: "flex-end" },
  buttonText: { fontWeight: "600", color: "#007c7c" },
  destructive: { color: "#b21f1f" },
});
