/*
 * Shows the invitation to talk above the boxes for hands-free mode and turns presses there into
 * navigation. Typing opens a conversation for the side that was pressed, and picking a language
 * opens the picker for that role.
 */
import { useNavigation } from "@react-navigation/native";
import type { AppNavigation } from "#/routes/params";
import { openLanguagePicker } from "../cycles/languagePickers";
import type { HandsFreeRecognizerMode } from "../handsFreeSettings";
import { HandsFreeBoxes } from "../modes/HandsFreeBoxes";
import { TalkInvitation } from "../modes/TalkInvitation";
import { typeInConversation } from "../modes/typeInConversation";
import { newConversation } from "./newConversation";

interface HandsFreeEntryProps {
  /**
   * Goes into the new conversation that typing begins; the boxes don't get it.
   */
  recognizerMode: HandsFreeRecognizerMode;
}

/** Who is going to talk with whom. A conversation may also begin with what one of them types. */
export function HandsFreeEntry({ recognizerMode }: HandsFreeEntryProps) {
  const navigation = useNavigation<AppNavigation>();
  return (
    <>
      <TalkInvitation />
      <HandsFreeBoxes
        onType={(side) => typeInConversation(navigation, side, newConversation(recognizerMode))}
        onPickLanguage={(role) => openLanguagePicker(navigation, role)}
      />
    </>
  );
}
