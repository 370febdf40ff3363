import Plus from "lucide-react-native/icons/plus";
import Search from "lucide-react-native/icons/search";
import { useRef } from "react";
import { StyleSheet, View } from "react-native";
import Animated, { useAnimatedStyle } from "react-native-reanimated";
import { Pill } from "#/design/cards/Pill";
import { useInert } from "#/design/overlays/inert";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { designSystemSizes } from "#/design/tokens/sizes";
import { useAppText } from "#/texts/appText";
import { useLibraryDragScroll } from "../frame/libraryDragScroll";
import type { SearchOrigin } from "#/design/expandingSearch/searchOrigin";
import { useLibrarySearch } from "../frame/librarySearch";
import { keyboard } from "#/platform/keyboard";
import { startPlaylist } from "../sheets/startPlaylist";

interface LibraryActionsProps {
  /** The search grows out of the pill that asked for it. */
  onSearch: (origin: SearchOrigin) => void;
  showCreatePlaylist: boolean;
}

/** Above the library's sections: another playlist, and the search. */
export function LibraryActions({ onSearch, showCreatePlaylist }: LibraryActionsProps) {
  const search = useLibrarySearch();
  const scroll = useLibraryDragScroll();
  const panel = useRef<View>(null);
  const pill = useRef<View>(null);
  useInert(panel, search?.active === true);
  const fade = useAnimatedStyle(() => ({ opacity: search ? 1 - search.progress.get() : 1 }));

  const openSearch = () => {
    keyboard.invite();
    scroll?.stopScrolling();
    pill.current?.measureInWindow((x, y, width, height) =>
      panel.current?.measureInWindow((_x, top, _width, panelHeight) => {
        const panelBottom = top + panelHeight;
        const start = () =>
          onSearch({
            pill: { x, y, width, height },
            panelBottom,
            getExitOffset: scroll?.getSearchExitOffset,
          });
        if (scroll) scroll.captureSearchInset(panelBottom, start);
        else start();
      }),
    );
  };

  return (
    <Animated.View
      {...(search?.active && hiddenFromScreenreadersProps)}
      style={[{ pointerEvents: search?.active ? "none" : "auto" }, fade]}
    >
      <View ref={panel} testID="library-actions" style={styles.panel}>
        <View style={styles.pills}>
          <CreatePill
            isShown={showCreatePlaylist}
            onSelected={() => startPlaylist({ chooseDestination: true })}
          />
          <View ref={pill} testID="library-search-pill" style={styles.pill}>
            <Pill label={useAppText("search")} icon={Search} onSelected={openSearch} />
          </View>
        </View>
        <View style={styles.divider} />
      </View>
    </Animated.View>
  );
}

function CreatePill({ isShown, onSelected }: { isShown: boolean; onSelected: () => void }) {
  const label = useAppText("createPlaylist");
  return isShown ? <Pill label={label} icon={Plus} onSelected={onSelected} /> : null;
}

const styles = StyleSheet.create({
  panel: { paddingTop: 8, paddingHorizontal: designSystemSizes.layout.gutter, paddingBottom: 16 },
  pills: { flexDirection: "row", flexWrap: "wrap", gap: 8 },
  pill: { maxWidth: "100%" },
  divider: {
    width: "50%",
    height: 1,
    marginTop: 16,
    alignSelf: "center",
    backgroundColor: atomColors.N40LightGray,
  },
});
