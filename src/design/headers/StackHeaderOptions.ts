import type { ReactNode } from "react";
import type { Icon } from "#/design/icons/Icon";

/** Options of a screen's header, set in the table of screens or with `setOptions`. */
export interface StackHeaderOptions {
  /** In place of the back button. */
  headerLeft?: (props: object) => ReactNode;
  /** Drawn in the back button in place of the chevron. */
  actionIcon?: Icon;
  /** What the back button does in place of leaving the screen: one step back in it. */
  onBack?: () => void;
  headerTitle?: string | ReactNode | ((props: { children: string }) => ReactNode);
  /** Given to a `headerTitle` that is a function. */
  title?: string;
  headerSubTitle?: string;
  headerRight?: (props: object) => ReactNode;
  /** The title fades in as the content scrolls (`useHeaderScroll`), up to this offset. */
  scrollOffsetForFullTitleOpacity?: number;
  scrollOffsetForTitleFadeinStart?: number;
  alwaysShowTitle?: boolean;
  /** White icons and title. */
  darkHeader?: boolean;
  headerTransparent?: boolean;
  backgroundColor?: string;
  /** In place of the navigator's own, or none at all: a search within the screen needs the room. */
  header?: (props: StackHeaderProps) => ReactNode;
  headerShown?: boolean;
  /** Runs to its end before "Done" leaves a live translation. */
  onBeforeDonePress?: () => Promise<void>;
}

export interface StackHeaderProps {
  options: StackHeaderOptions;
  route: { key: string; name: string };
}
