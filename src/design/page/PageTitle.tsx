import type { ReactNode } from "react";
import { SubScreenHeaderText } from "#/design/text/AppText";
import { designSystemSizes } from "#/design/tokens/sizes";

interface PageTitleProps {
  children: ReactNode;
  /** As the page's: the title then brings its side margins itself. */
  edgeToEdge?: boolean;
  marginBottom?: number;
}

/** The large title at the top of a page, which scrolls away with it. */
export function PageTitle({ children, edgeToEdge, marginBottom = 24 }: PageTitleProps) {
  const paddingHorizontal = edgeToEdge ? designSystemSizes.layout.gutter : 0;
  return (
    <SubScreenHeaderText big style={{ paddingHorizontal, marginBottom }}>
      {children}
    </SubScreenHeaderText>
  );
}
