// The module itself: whatever else of the package is read first has made its styles by then.
import StyleSheet from "react-native-web/dist/exports/StyleSheet";

const createNow = StyleSheet.create;

/**
 * The browser gets the rules of a style when it is first drawn, not when its module is read: most styles
 * belong to screens that aren't open yet, and making all their rules takes longer than drawing the first one.
 */
StyleSheet.create = <Styles extends Record<string, object>>(styles: Styles): Styles => {
  const lazy = {} as Styles;
  for (const [name, style] of Object.entries(styles)) {
    const define = (property: PropertyDescriptor) =>
      Object.defineProperty(lazy, name, { enumerable: true, configurable: true, ...property });
    define({
      get() {
        const { [name]: value } = createNow({ [name]: style });
        define({ value, writable: true });
        return value;
      },
    });
  }
  return lazy;
};
