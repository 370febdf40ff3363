/*
 * Holds the colours of the button types and picks the ones for a button's current state.
 * `buttonColorSet` turns three short tuples into a set for the normal, pressed and disabled
 * states, and `buttonStyles` arranges such sets by type, variation and profile. `colorsInState`
 * then reduces a set to the colours to draw. Sets made elsewhere work in the same way if they have
 * this shape.
 */
import { atomColors as c } from "#/design/tokens/atomColors";
import { theme } from "#/design/tokens/theme";

/**
 * Props take these values as plain strings, and `RoundButton` and `TextButton` compare with
 * "secondary" directly, so a changed value has to be changed there too.
 */
export enum ButtonVariation {
  Primary = "primary",
  Secondary = "secondary",
}

export enum ButtonColorProfile {
  Standard = "standard",
  Destructive = "destructive",
}

export type ButtonType = "callToAction" | "text" | "round";

interface ButtonColors {
  color?: string;
  backgroundColor?: string;
  borderColor?: string;
}

/**
 * The colours at the top level are those of the normal state; the other two states are complete
 * replacements and inherit nothing from them.
 */
export interface ButtonColorSet extends ButtonColors {
  pressed: ButtonColors;
  disabled: ButtonColors;
}

/** The `button` part of a content colour theme. */
export type ButtonColorTheme = Record<ButtonType, Record<`${ButtonVariation}`, ButtonColorSet>>;

/** Foreground, fill, border. */
type Look = [color: string, backgroundColor?: string, borderColor?: string];

/**
 * Parts left out of a tuple become undefined: `[T80]` sets a text colour but no fill or border, as
 * text buttons need.
 */
export function buttonColorSet(normal: Look, pressed: Look, disabled: Look): ButtonColorSet {
  const colors = ([color, backgroundColor, borderColor]: Look): ButtonColors => ({
    color,
    backgroundColor,
    borderColor,
  });
  return { ...colors(normal), pressed: colors(pressed), disabled: colors(disabled) };
}

const {
  N10White: white,
  N30Platinum: lightGrey,
  T20LightCyan: T20,
  T30Opal: T30,
  T80LMRTealDark: T80,
  T90Skobeloff: T90,
} = c;
const { R20BabyBlush: R20, R30CongoPink: R30, R70RossoCorsa: R70, R80LmrRedDark: R80 } = c;
const { pale } = theme.text;
/** Disabled, but still readable. */
export const filledGrey: Look = [pale, lightGrey, lightGrey];

/**
 * Filled looks repeat the fill as the border colour, so the border doesn't stand out, whereas
 * outlined ones use the text colour for it. Each combination must be present, since `Button` looks
 * it up without a fallback.
 */
export const buttonStyles: Record<
  ButtonType,
  Record<`${ButtonVariation}`, Record<`${ButtonColorProfile}`, ButtonColorSet>>
> = {
  callToAction: {
    primary: {
      standard: buttonColorSet([white, T80, T80], [white, T90, T90], filledGrey),
      destructive: buttonColorSet([white, R70, R70], [white, R80, R80], filledGrey),
    },
    secondary: {
      standard: buttonColorSet([T80, white, T80], [T90, white, T90], [pale, white, lightGrey]),
      destructive: buttonColorSet([R70, white, R70], [R80, white, R80], [pale, white, lightGrey]),
    },
  },
  text: {
    primary: {
      standard: buttonColorSet([T80], [T90], [pale]),
      destructive: buttonColorSet([R70], [R80], [pale]),
    },
    secondary: {
      standard: buttonColorSet([c.N80Jet], [c.N100Black], [pale]),
      destructive: buttonColorSet([R70], [R80], [pale]),
    },
  },
  round: {
    primary: {
      standard: buttonColorSet([T80, T20, T20], [T90, T30, T30], filledGrey),
      destructive: buttonColorSet([R80, R20, R20], [R80, R30, R30], filledGrey),
    },
    secondary: {
      standard: buttonColorSet([T80, white, T80], [white, T90, T90], filledGrey),
      destructive: buttonColorSet([R70, white, R70], [white, R70, R70], filledGrey),
    },
  },
};

/** A disabled control never looks pressed. */
export function colorsInState(
  set: ButtonColorSet,
  pressed: boolean,
  disabled?: boolean,
): ButtonColors {
  if (disabled) return set.disabled;
  // The set itself serves as the normal state. It still carries `pressed` and `disabled` then, so
  // read single colours from the result instead of spreading it into a style.
  return pressed ? set.pressed : set;
}
