import { useEffect, useState } from "react";
import { Platform, StyleSheet } from "react-native";
import { AppTextSecondary } from "#/design/text/AppText";
import { useAppText } from "#/texts/appText";
import { Announced } from "./Announced";

/** Waits until the user has stopped typing. */
const CALM_MS = 800;

/** Has the number of search results read out by screen readers. `count` is undefined while a search runs. */
export function FoundCount({ count }: { count: number | undefined }) {
  const results = useAppText("search_resultsHeader");
  const [settled, setSettled] = useState<number>();
  useEffect(() => {
    const timer = setTimeout(() => setSettled(count), count === undefined ? 0 : CALM_MS);
    return () => clearTimeout(timer);
  }, [count]);
  const text = settled === undefined ? undefined : `${results}: ${settled}`;
  return (
    <Announced text={text} style={styles.unseen}>
      {Platform.OS === "web" ? <AppTextSecondary>{text}</AppTextSecondary> : null}
    </Announced>
  );
}

const styles = StyleSheet.create({
  unseen: { position: "absolute", width: 1, height: 1, overflow: "hidden", pointerEvents: "none" },
});
