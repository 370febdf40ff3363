import type { ReactNode } from "react";
import { StyleSheet } from "react-native";
import { SubScreenHeaderText } from "#/design/text/AppText";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";

interface PageTitleProps {
  children: ReactNode;
  /** As the page's: the title then brings its side margins itself. */
  edgeToEdge?: boolean;
  marginBottom?: number;
}

/** The large title at the top of a page, which scrolls away with it. */
export function PageTitle({ children, edgeToEdge, marginBottom = 24 }: PageTitleProps) {
  return (
    <SubScreenHeaderText big style={[edgeToEdge && styles.edgeToEdge, { marginBottom }]}>
      {children}
    </SubScreenHeaderText>
  );
}

const styles = StyleSheet.create({
  edgeToEdge: { ...pageColumn, paddingHorizontal: designSystemSizes.layout.gutter },
});
