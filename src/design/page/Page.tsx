import type { ReactNode } from "react";
import { type ScrollViewProps, StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { AppKeyboardAvoidingView } from "./AppKeyboardAvoidingView";
import { FormScrollView } from "./FormScrollView";
import { PageTitle } from "./PageTitle";
import { type PageScrollOptions, usePageScroll } from "./usePageScroll";

interface PageProps extends Omit<ScrollViewProps, "style">, PageScrollOptions {
  /** Large, at the top. The header's own title fades in as it scrolls away. */
  title?: string;
  /** Something to notice first. */
  aboveTitle?: ReactNode;
  /** Fields to fill in: a narrower column that stays clear of the keyboard. */
  isForm?: boolean;
  /** Between the title and the children, and between those. */
  gap?: number;
  /** Kept at the lower end. */
  footer?: ReactNode;
  children: ReactNode;
}

/** What almost every screen is: a column that scrolls under the header, clear of the device's edges. */
export function Page(props: PageProps) {
  const { title, aboveTitle, footer, children, isForm, edgeToEdge, ...others } = props;
  const { contentContainerStyle, ...rest } = others;
  const { gap = isForm ? 20 : 0, ...scrollProps } = rest;
  const { bottom } = useSafeAreaInsets();
  const page = usePageScroll({ edgeToEdge });
  const scroller = (
    <FormScrollView
      {...page}
      {...scrollProps}
      contentContainerStyle={[
        page.contentContainerStyle,
        styles.content,
        isForm && styles.form,
        // The last button isn't to stick to the keyboard.
        isForm && !footer && { paddingBottom: bottom + 60 },
        contentContainerStyle,
      ]}
    >
      <View style={[!footer && styles.filling, isForm && styles.fields, { gap }]}>
        {aboveTitle}
        {title ? (
          <PageTitle edgeToEdge={edgeToEdge} marginBottom={gap ? 0 : undefined}>
            {title}
          </PageTitle>
        ) : null}
        {children}
      </View>
      {footer}
    </FormScrollView>
  );
  return isForm ? <AppKeyboardAvoidingView>{scroller}</AppKeyboardAvoidingView> : scroller;
}

const styles = StyleSheet.create({
  content: { flexGrow: 1, justifyContent: "space-between", gap: 32 },
  form: { paddingTop: 8 },
  filling: { flexGrow: 1 },
  fields: { width: "100%", maxWidth: 500, alignSelf: "center" },
});
