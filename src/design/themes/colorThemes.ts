import { buttonColorSet, type ButtonColorTheme, filledGrey } from "#/design/buttons/buttonStyles";
import { atomColors as c } from "#/design/tokens/atomColors";
import { theme } from "#/design/tokens/theme";

export enum ColorThemeType {
  playlist = "playlist",
  area = "area",
  branch = "branch",
}

interface Shades {
  brightest: string;
  bright: string;
  main: string;
  pressed: string;
  darkest: string;
  light: string;
  lightPressed: string;
}

const white = c.N10White;
const { pale } = theme.text;

function buttonTheme({ main, pressed, light, lightPressed }: Shades): ButtonColorTheme {
  return {
    callToAction: {
      primary: buttonColorSet([white, main, main], [white, pressed, pressed], filledGrey),
      secondary: buttonColorSet(
        [main, white, main],
        [pressed, white, pressed],
        [pale, white, c.N30Platinum],
      ),
    },
    text: {
      primary: buttonColorSet([main], [pressed], [pale]),
      secondary: buttonColorSet([c.N80Jet], [c.N100Black], [pale]),
    },
    round: {
      primary: buttonColorSet(
        [main, light, light],
        [pressed, lightPressed, lightPressed],
        filledGrey,
      ),
      secondary: buttonColorSet([main, white, main], [white, pressed, pressed], filledGrey),
    },
  };
}

function colorTheme(shades: Shades) {
  const { brightest, bright, main, pressed, darkest } = shades;
  return {
    liveTranslateReply: {
      backgroundColor: darkest,
      pressedBackgroundColor: pressed,
      textColor: { normal: white },
    },
    dashboardButton: { backgroundColor: main, icon: brightest },
    header: {
      backgroundColor: main,
      textColor: { normal: white, pressed: c.N30Platinum },
      genericIcons: { normal: white, pressed: c.N30Platinum },
      iconColor: { background: { normal: brightest }, icon: { normal: main } },
    },
    content: {
      backgroundColor: { dark: main, brightest, bright, darkest },
      textColor: { normal: white },
      iconColor: { background: { normal: main }, icon: { normal: main, pressed: darkest } },
    },
    button: buttonTheme(shades),
  };
}

export type ColorTheme = ReturnType<typeof colorTheme>;

/** Playlists are blue, areas and modules teal, branches brown. */
export const colorThemes: Record<ColorThemeType, ColorTheme> = {
  playlist: colorTheme({
    brightest: c.B10FrostBlue,
    bright: c.B20UranianBlue,
    main: c.B90LapisLazuli,
    pressed: c.B80LMRBlueDark,
    darkest: c.B100PrussianBlue,
    light: c.T20LightCyan,
    lightPressed: c.T30Opal,
  }),
  area: colorTheme({
    brightest: c.T10MintCream,
    bright: c.T20LightCyan,
    main: c.T90Skobeloff,
    pressed: c.T80LMRTealDark,
    darkest: c.T100DeepJungle,
    light: c.T20LightCyan,
    lightPressed: c.T30Opal,
  }),
  branch: colorTheme({
    brightest: c.BR10Almond,
    bright: c.BR20DesertSand,
    main: c.BR90SealBrown,
    pressed: c.BR80VanDykeBrown,
    darkest: c.BR100Bistre,
    light: c.BR20DesertSand,
    lightPressed: c.BR30Tumbleweed,
  }),
};
