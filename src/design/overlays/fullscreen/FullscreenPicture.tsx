/*
 * Shows one picture centred in the viewer, with SVG files drawn by a component of their own.
 */
import { Image, StyleSheet, View } from "react-native";
import { useAppDispatch } from "#/state/storeAccess";
import { setFullscreenViewerTab } from "#/state/uiSection";
import { SvgImage } from "#/design/images/SvgImage";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { alertGeneral } from "#/texts/generalAlert";

/** The share of the window that a picture may take, in both directions. */
const SHARE = 0.7;

export function FullscreenPicture({ uri, description }: { uri: string; description: string }) {
  const { width, height } = useMediaQueries();
  const dispatch = useAppDispatch();
  // A limit, not the final size: "contain" keeps the proportions. A window of 400 by 800 gives a
  // box of 280 by 560.
  const box = { width: width * SHARE, height: height * SHARE };
  // Goes back to the translation first, so the user isn't left with an empty picture behind the
  // alert.
  const fail = () => {
    dispatch(setFullscreenViewerTab("translation"));
    void alertGeneral();
  };
  return (
    <View role="img" aria-label={description} style={styles.body}>
      {uri.endsWith(".svg") ? (
        <SvgImage uri={uri} {...box} onError={fail} />
      ) : (
        <Image source={{ uri }} style={box} resizeMode="contain" onError={fail} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  body: { flex: 1, alignItems: "center", justifyContent: "center" },
});
