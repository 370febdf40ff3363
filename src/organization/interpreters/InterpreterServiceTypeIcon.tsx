import CalendarDays from "lucide-react-native/icons/calendar-days";
import MessageCircleMore from "lucide-react-native/icons/message-circle-more";
import Siren from "lucide-react-native/icons/siren";
import TriangleAlert from "lucide-react-native/icons/triangle-alert";
import { IconBackground } from "#/design/cards/IconBackground";
import type { Icon } from "#/design/icons/Icon";
import { atomColors } from "#/design/tokens/atomColors";
import type { CustomInterpreterServiceType } from "#/services/records";
import type { InterpreterServiceIcon } from "./interpreterServiceRules";

const CIRCLE_SIZE = 48;

const drawings: Record<InterpreterServiceIcon, { glyph: Icon; circle: string; color: string }> = {
  Planned: {
    glyph: CalendarDays,
    circle: atomColors.T20LightCyan,
    color: atomColors.T80LMRTealDark,
  },
  Urgent: {
    glyph: TriangleAlert,
    circle: atomColors.Y10Cornsilk,
    color: atomColors.Y100GoldenBrown,
  },
  Emergency: {
    glyph: Siren,
    circle: atomColors.P10LavenderBlush,
    color: atomColors.P80LMRPinkDark,
  },
  Custom: {
    glyph: MessageCircleMore,
    circle: atomColors.B20UranianBlue,
    color: atomColors.B80LMRBlueDark,
  },
};

export function InterpreterServiceTypeIcon({ icon }: { icon: InterpreterServiceIcon }) {
  const { glyph: Glyph, circle, color } = drawings[icon];
  return (
    <IconBackground backgroundColor={circle} size={CIRCLE_SIZE}>
      <Glyph width={24} height={24} color={color} />
    </IconBackground>
  );
}

/** Renders nothing for an icon that this version doesn't know. */
export const renderCustomIcon = ({ icon }: CustomInterpreterServiceType) =>
  Object.hasOwn(drawings, icon) ? <InterpreterServiceTypeIcon icon={icon} /> : undefined;
