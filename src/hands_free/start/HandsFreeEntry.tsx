import { useNavigation } from "@react-navigation/native";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import type { AppNavigation } from "#/routes/params";
import { openLanguagePicker } from "#/live_translate/cycles/languagePickers";
import type { HandsFreeRecognizerMode } from "#/state/HandsFreeRecognizerMode";
import { HandsFreeBoxes } from "./HandsFreeBoxes";
import { TalkInvitation } from "./TalkInvitation";
import { typeInConversation } from "./typeInConversation";
import { newConversation } from "./newConversation";

interface HandsFreeEntryProps {
  recognizerMode: HandsFreeRecognizerMode;
}

/**
 * The tab in hands-free mode, before a conversation: the languages of both sides. A press on a box opens typed input.
 */
export function HandsFreeEntry({ recognizerMode }: HandsFreeEntryProps) {
  const navigation = useNavigation<AppNavigation>();
  const { isLowScreen } = useMediaQueries();
  return (
    <>
      {isLowScreen ? null : <TalkInvitation />}
      <HandsFreeBoxes
        onType={(side) => typeInConversation(navigation, side, newConversation(recognizerMode))}
        onPickLanguage={(role) => openLanguagePicker(navigation, role)}
      />
    </>
  );
}
