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

/** Who is going to talk with whom. A conversation may also begin with what one of them types. */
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
