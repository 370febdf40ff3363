import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { Page } from "#/design/page/Page";
import { useMediaQueries } from "#/design/text/useMediaQueries";

interface FormPageProps {
  children: ReactNode;
  /** Kept at the lower end of the page. */
  footer?: ReactNode;
}

/** The page of every form in which users sign in or up. Its parts keep their own distances. */
export function FormPage({ children, footer }: FormPageProps) {
  const { isLowScreen } = useMediaQueries();
  return (
    <Page
      isForm
      footer={footer}
      contentContainerStyle={[styles.content, isLowScreen && styles.low]}
    >
      <View>{children}</View>
    </Page>
  );
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: 30, paddingTop: 24 },
  low: { paddingTop: 8 },
});
