/**
 * Declares only `create`, which the browser's styles read and then replace.
 */
declare module "react-native-web/dist/exports/StyleSheet" {
  const StyleSheet: {
    create<Styles extends Record<string, object>>(styles: Styles): Styles;
  };
  export default StyleSheet;
}
