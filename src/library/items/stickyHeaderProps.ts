import type { ReactNode } from "react";

export interface LibraryStickyHeaderProps {
  /** Where its section begins. */
  y: number;
  /** How far it may go down in its section. */
  travel: number;
  children: ReactNode;
}
