import { atomColors as c } from "#/design/tokens/atomColors";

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

export interface ButtonColorSet extends ButtonColors {
  pressed: ButtonColors;
  disabled: ButtonColors;
}

/** The `button` part of a content colour theme. */
export type ButtonColorTheme = Record<ButtonType, Record<`${ButtonVariation}`, ButtonColorSet>>;

/** Foreground, fill, border. */
type Look = [color: string, backgroundColor?: string, borderColor?: string];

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
  N40LightGray: grey,
  T20LightCyan: T20,
  T30Opal: T30,
  T70PersianGreen: T70,
  T80LMRTealDark: T80,
} = c;
const {
  R20BabyBlush: R20,
  R30CongoPink: R30,
  R60LmrRedLight: R60,
  R70RossoCorsa: R70,
  R80LmrRedDark: R80,
} = c;
const filledGrey: Look = [white, grey, grey];

export const buttonStyles: Record<
  ButtonType,
  Record<`${ButtonVariation}`, Record<`${ButtonColorProfile}`, ButtonColorSet>>
> = {
  callToAction: {
    primary: {
      standard: buttonColorSet([white, T80, T80], [white, T70, T70], filledGrey),
      destructive: buttonColorSet([white, R60, R60], [white, R80, R80], filledGrey),
    },
    secondary: {
      standard: buttonColorSet([T80, white, T80], [T70, white, T70], [grey, white, grey]),
      destructive: buttonColorSet([R60, white, R60], [R80, white, R80], [grey, white, grey]),
    },
  },
  text: {
    primary: {
      standard: buttonColorSet([T80], [T70], [grey]),
      destructive: buttonColorSet([R60], [R80], [grey]),
    },
    secondary: {
      standard: buttonColorSet([c.N80Jet], [c.N100Black], [grey]),
      destructive: buttonColorSet([R60], [R80], [grey]),
    },
  },
  round: {
    primary: {
      standard: buttonColorSet([T80, T20, T20], [T70, T30, T30], filledGrey),
      destructive: buttonColorSet([R80, R20, R20], [R80, R30, R30], filledGrey),
    },
    secondary: {
      standard: buttonColorSet([T80, white, T80], [white, T70, T70], filledGrey),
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
  return pressed ? set.pressed : set;
}
