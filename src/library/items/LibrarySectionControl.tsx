/*
 * Binds the order control to one section of the library: the same press either sends the section
 * to the store or, during sorting, calls `onSave`.
 */
import { useAppDispatch } from "#/state/storeAccess";
import type { LibraryOptionsSection } from "#/state/sheets";
import { setLibraryOptionsSection } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { PlaylistOrderControl } from "./PlaylistOrderControl";

interface LibrarySectionControlProps {
  section: LibraryOptionsSection;
  isSorting?: boolean;
  isSaving?: boolean;
  onSave?: () => void;
  compact?: boolean;
}

/** Opens a section's options, or saves the order that is being made. */
export function LibrarySectionControl(props: LibrarySectionControlProps) {
  const { section, isSorting = false, isSaving = false, onSave, compact } = props;
  const dispatch = useAppDispatch();
  return (
    <PlaylistOrderControl
      canSort
      compact={compact}
      isSorting={isSorting}
      isSaving={isSaving}
      accessibilityLabel={useAppText("customize")}
      onToggleSorting={() => {
        // `isSorting` belongs to the caller, so this press doesn't end the sorting by itself;
        // without `onSave` it does nothing then.
        if (isSorting) onSave?.();
        else dispatch(setLibraryOptionsSection(section));
      }}
    />
  );
}
