/*
 * Draws two stacked sheets, the front one with three rows, and a heart on a round badge, handing
 * its props on to Picture.
 */
import { G, Path, Rect } from "react-native-svg";
import { atomColors as c } from "#/design/tokens/atomColors";
import { Picture, Spark, type PictureProps } from "./motifs";

/**
 * Drawn around x 0 so that it can be scaled in place and then moved by the group around it.
 * Transforms apply from right to left: its tip at y 8 goes to 7.5, then to 8.625, and the group
 * puts it at 150.625.
 */
const heart = "M0 8c-6-4-9.5-7.5-9.5-11.5A5 5 0 0 1 0-5.7a5 5 0 0 1 9.5 2.2C9.5.5 6 4 0 8Z";

/** Phrase lists put together by hand. */
export function ListPicture(props: PictureProps) {
  // The back sheet turns around 133, 90, its own centre. Each row's index picks its colour and
  // widths from lists of three, so another row needs another entry in each.
  return (
    <Picture {...props}>
      <Rect
        x={78}
        y={30}
        width={110}
        height={120}
        rx={14}
        fill={c.B30LightSkyBlue}
        transform="rotate(7 133 90)"
      />
      <Rect x={56} y={40} width={114} height={126} rx={14} fill={c.N10White} />
      {[62, 94, 126].map((y, row) => (
        <G key={y}>
          <Rect
            x={70}
            y={y}
            width={22}
            height={22}
            rx={11}
            fill={[c.B10FrostBlue, c.P20MimiPink, c.T20LightCyan][row]}
          />
          <Rect
            x={102}
            y={y + 3}
            width={[52, 40, 48][row]}
            height={7}
            rx={3.5}
            fill={c.B90LapisLazuli}
          />
          <Rect
            x={102}
            y={y + 14}
            width={[34, 50, 28][row]}
            height={5}
            rx={2.5}
            fill={c.N40LightGray}
          />
        </G>
      ))}
      <G transform="translate(176 142)">
        <Path d="M-22 0a22 22 0 1 1 44 0 22 22 0 1 1-44 0Z" fill={c.P60LMRPinkLight} />
        <Path d={heart} fill={c.N10White} transform="scale(1.15) translate(0 -0.5)" />
      </G>
      <Spark x={40} y={70} />
    </Picture>
  );
}
