import { type AppTextProps, SubScreenHeaderText } from "#/design/text/AppText";
import { headerVariables } from "#/design/tokens/sizes";

const { largestTitle, largestAction } = headerVariables;

/** The title in a header's bar: long ones take a second line and smaller letters, down to the size of the action beside. */
export const HeaderTitle = (props: AppTextProps) => (
  <SubScreenHeaderText
    fontSizeMultiplier={1.2}
    maxFontSizeMultiplier={largestTitle}
    numberOfLines={2}
    adjustsFontSizeToFit
    minimumFontScale={largestAction / largestTitle}
    {...props}
  />
);
