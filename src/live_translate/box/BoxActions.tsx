/*
 * Builds the row of icon buttons for a language box out of the handlers it is given. The parent
 * decides what is offered by passing a handler or leaving it out, while the order in the row is
 * fixed here. The role's colors are passed on to the divider and to the icons, which change color
 * while pressed.
 */
import ImageIcon from "lucide-react-native/icons/image";
import Keyboard from "lucide-react-native/icons/keyboard";
import KeyboardOff from "lucide-react-native/icons/keyboard-off";
import Languages from "lucide-react-native/icons/languages";
import Maximize from "lucide-react-native/icons/maximize-2";
import Pencil from "lucide-react-native/icons/pencil";
import type { Icon } from "#/design/icons/Icon";
import { useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import type { LiveTranslateRoleColors } from "../look/roleColors";
import { TranslationActionBar } from "../look/TranslationActionBar";

interface BoxActionsProps {
  colors: LiveTranslateRoleColors;
  /**
   * Here it only swaps the keyboard icon for the crossed-out one. The button stays and can still
   * be pressed.
   */
  missingLTSupport: boolean;
  onImage?: () => void;
  onBackTranslation?: () => void;
  onEdit?: () => void;
  onFullscreen?: () => void;
  onNewTranslation?: () => void;
}

/** The actions of a language box. An action without a handler isn't shown. */
export function BoxActions({ colors, missingLTSupport, ...actions }: BoxActionsProps) {
  // Without a handler this gives undefined, which React renders as nothing.
  const action = (icon: Icon, label: AppTextKey, onPress: (() => void) | undefined) =>
    onPress && <Action icon={icon} label={label} onPress={onPress} colors={colors} />;
  return (
    <TranslationActionBar dividerColor={colors.dividerColor}>
      {action(ImageIcon, "imageSupport_showImageSupport", actions.onImage)}
      {action(Languages, "liveTranslateBackTranslation_title", actions.onBackTranslation)}
      {action(Pencil, "edit", actions.onEdit)}
      {action(Maximize, "fullscreenTranslation_openFullscreenViewer", actions.onFullscreen)}
      {action(
        missingLTSupport ? KeyboardOff : Keyboard,
        "liveTranslate_newTranslation",
        actions.onNewTranslation,
      )}
    </TranslationActionBar>
  );
}

interface ActionProps {
  icon: Icon;
  label: AppTextKey;
  onPress: () => void;
  colors: LiveTranslateRoleColors;
}

/**
 * A component of its own because it calls a hook for its label. If `action` called that hook, the
 * number of hooks would change whenever a handler comes or goes. `icon` is renamed because JSX
 * takes a lowercase tag for a built-in element.
 */
function Action({ icon: Glyph, label, onPress, colors }: ActionProps) {
  return (
    <TranslationActionBar.Action
      accessibilityLabel={useAppText(label)}
      iconWidth={22}
      onPress={onPress}
    >
      {({ pressed }) => (
        <Glyph
          width={22}
          height={22}
          color={pressed ? colors.pressedButtonColors.color : colors.actionIconColor}
        />
      )}
    </TranslationActionBar.Action>
  );
}
