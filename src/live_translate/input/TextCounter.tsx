/*
 * Shows a length beside its limit, as "12/200" for a `length` of 12 and a `most` of 200; by
 * default the limit of a turn applies.
 */
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { LONGEST_TURN } from "./turnLength";

interface TextCounterProps {
  length: number;
  most?: number;
  color?: string;
}

export function TextCounter(props: TextCounterProps) {
  const { length, most = LONGEST_TURN, color = atomColors.N70DavysGray } = props;
  return (
    <AppTextSecondary fontSizeMultiplier={0.9} style={{ color }}>
      {length}/{most}
    </AppTextSecondary>
  );
}
