/*
 * Maps a role and two warnings to the colours of a language box. Each state has a fixed table of
 * shades; the function picks one table for the resting colours and possibly another for the
 * pressed buttons, then renames the shades to the fields that a box uses.
 */
import { atomColors as c } from "#/design/tokens/atomColors";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";

/** The colours of one language box. */
export interface LiveTranslateRoleColors {
  backgroundColor: string;
  titleColor: string;
  actionIconColor: string;
  placeholderIconColor: string;
  placeholderColor: string;
  dividerColor: string;
  pressedButtonColors: { backgroundColor: string; color: string };
}

interface Shades {
  background: string;
  title: string;
  icon: string;
  placeholder: string;
  divider: string;
}
type Pressed = LiveTranslateRoleColors["pressedButtonColors"];

/**
 * Has no `pressed` entry, unlike the other tables, so the pressed colours must come from
 * elsewhere.
 */
const missingSupport: Shades = {
  background: c.N20Cultured,
  title: c.N40LightGray,
  icon: c.N80Jet,
  placeholder: c.N50Silver,
  divider: c.N30Platinum,
};
const lowAccuracy: Shades & { pressed: Pressed } = {
  background: c.P10LavenderBlush,
  title: c.P40FlamingoPink,
  icon: c.P90BigDipOruby,
  placeholder: c.P40FlamingoPink,
  divider: c.P20MimiPink,
  pressed: { backgroundColor: c.P20MimiPink, color: c.P100Claret },
};
const responder: Shades & { pressed: Pressed } = {
  background: c.B10FrostBlue,
  title: c.B40HorizonBlue,
  icon: c.B90LapisLazuli,
  placeholder: c.B50BlueJeans,
  divider: c.B20UranianBlue,
  pressed: { backgroundColor: c.B20UranianBlue, color: c.B100PrussianBlue },
};
const driver: Shades & { pressed: Pressed } = {
  background: c.T10MintCream,
  title: c.T40OceanGreen,
  icon: c.T80LMRTealDark,
  placeholder: c.T50Keppel,
  divider: c.T20LightCyan,
  pressed: { backgroundColor: c.T20LightCyan, color: c.T100DeepJungle },
};

/** Teal for the staff, blue for the patient, pink for a withheld translation, grey without machine translation. */
export function getLiveTranslateRoleColors(
  role: LiveTranslateRole | undefined,
  isSupportMissing = false,
  isAccuracyLow = false,
): LiveTranslateRoleColors {
  // An undefined role gets the driver's colours too.
  const side = role === LiveTranslateRole.Responder ? responder : driver;
  // Low accuracy replaces the colours of the side entirely, the pressed ones included.
  const { pressed, ...ownShades } = isAccuracyLow ? lowAccuracy : side;
  // Missing support outranks low accuracy, but only for the resting shades. A responder without
  // support gets the background N20Cultured and still the pressed background B20UranianBlue.
  const shades = isSupportMissing ? missingSupport : ownShades;
  // The placeholder's icon takes the shade of the title, not of the placeholder: B40HorizonBlue
  // next to B50BlueJeans for the responder.
  return {
    backgroundColor: shades.background,
    titleColor: shades.title,
    actionIconColor: shades.icon,
    placeholderIconColor: shades.title,
    placeholderColor: shades.placeholder,
    dividerColor: shades.divider,
    pressedButtonColors: pressed,
  };
}
