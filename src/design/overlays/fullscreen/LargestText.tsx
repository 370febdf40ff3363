import { useRef, useState } from "react";
import { StyleSheet, type TextLayoutEvent } from "react-native";
import { AppTextSecondary } from "#/design/text/AppText";
import { longestPiece } from "#/design/text/longestPiece";
import { atomColors } from "#/design/tokens/atomColors";
import { hiddenFromScreenreadersProps } from "#/design/tokens/hiddenFromScreenreadersProps";
import { beginFitSearch, factorToTry, fitFactors, isFitFound, narrowFitSearch } from "./fitSearch";
import { getReadableLineHeight } from "./getFullscreenLineHeight";
import { SPARE_WIDTH, type LargestTextProps } from "./LargestTextProps";

/** The text as large as it fits. Every change of what decides that starts the search anew. */
export function LargestText(props: LargestTextProps) {
  const { text, startSize, smallestFit, columnWidth, availableHeight } = props;
  if (availableHeight <= 0) return null;
  const room = [startSize, smallestFit, columnWidth, availableHeight, text].join("|");
  return <FittedText key={room} {...props} />;
}

/** Phones tell the lines of a text once they have laid it out, so each size is tried unseen. */
function FittedText({
  text,
  language,
  startSize,
  smallestFit,
  columnWidth,
  availableHeight,
}: LargestTextProps) {
  const factors = fitFactors(smallestFit);
  const [search, setSearch] = useState(() => beginFitSearch(factors));
  const answers = useRef<{ height?: boolean; width?: boolean }>({});
  const found = isFitFound(search);
  const tried = factorToTry(search);
  const fontSize = startSize * factors[tried]!;
  const type = { fontSize, lineHeight: getReadableLineHeight(fontSize) };

  const answer = (part: "height" | "width", fits: boolean) => {
    if (found) return;
    answers.current[part] = fits;
    const { height, width } = answers.current;
    if (fits && (height === undefined || width === undefined)) return;
    answers.current = {};
    setSearch(narrowFitSearch(search, Boolean(height && width)));
  };
  const onTextLines = ({ nativeEvent: { lines } }: TextLayoutEvent) => {
    const last = lines.at(-1);
    answer("height", !last || last.y + last.height <= availableHeight + 1);
  };
  const onPieceLines = ({ nativeEvent: { lines } }: TextLayoutEvent) => {
    const widest = Math.max(0, ...lines.map((line) => line.width));
    answer("width", lines.length <= 1 && widest <= columnWidth - SPARE_WIDTH);
  };

  // The keys make sure that every size is laid out, and told, afresh.
  return (
    <>
      <AppTextSecondary
        key={`text ${tried}`}
        language={language}
        lineBreakStrategyIOS="none"
        textBreakStrategy="simple"
        android_hyphenationFrequency="none"
        onTextLayout={onTextLines}
        style={[styles.text, type, !found && styles.unseen]}
      >
        {text}
      </AppTextSecondary>
      {found ? null : (
        <AppTextSecondary
          key={`piece ${tried}`}
          {...hiddenFromScreenreadersProps}
          textBreakStrategy="simple"
          android_hyphenationFrequency="none"
          onTextLayout={onPieceLines}
          style={[styles.piece, styles.unseen, type, { maxWidth: columnWidth }]}
        >
          {longestPiece(text)}
        </AppTextSecondary>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  text: { color: atomColors.N100Black },
  unseen: { opacity: 0 },
  piece: { position: "absolute", top: 0, left: 0, includeFontPadding: false },
});
